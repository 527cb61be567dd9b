import '../../../src/ui/theme.css';
import { mount } from 'svelte';
import { App } from '../../../src/core/app.svelte';
import MultiTimelines from '../../../src/gallery/MultiTimelines.svelte';

/** The timelines of the gallery, with the settings that no screen switches on. */
App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB' };
mount(MultiTimelines, { target: document.body });
