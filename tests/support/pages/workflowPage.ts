import '../../../src/ui/theme.css';
import { mount } from 'svelte';
import { App } from '../../../src/core/app.svelte';
import Workflow from '../../../src/gallery/Workflow.svelte';

/** Workflow messages as the gallery raises them, without a screen around them. */
App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB' };
mount(Workflow, { target: document.body });
