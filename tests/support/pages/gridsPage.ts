import '../../../src/ui/theme.css';
import { mount } from 'svelte';
import { App } from '../../../src/core/app.svelte';
import Grids from '../../../src/gallery/Grids.svelte';

/** The grids of the gallery, with the settings that no screen switches on. */
App.GlobalWebSettings = { LNG: 1, GlobalizeCulture: 'en-GB', Currencies: [{ ID: 1, Symbol: '€' }] };
mount(Grids, { target: document.body });
