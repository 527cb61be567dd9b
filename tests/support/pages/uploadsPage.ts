import '../../../src/ui/theme.css';
import { mount } from 'svelte';
import { App } from '../../../src/core/app.svelte';
import { LogMeOut } from '../../../src/core/session/session';
import Uploads from '../../../src/gallery/Uploads.svelte';

/** The uploads as the gallery shows them, without a screen around them. */
App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en' };
Object.assign(window, { LogMeOut });
mount(Uploads, { target: document.body });
