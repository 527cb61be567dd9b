/*
 * Gives `App` its web settings, then mounts `SentForm` straight into the body.
 */
import '../../../src/ui/theme.css';
import { mount } from 'svelte';
import { App } from '../../../src/core/app.svelte';
import SentForm from './SentForm.svelte';

App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB' };
mount(SentForm, { target: document.body });
