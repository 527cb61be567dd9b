import './ui/theme.css';
import { mount } from 'svelte';
import Page from './shell/Page.svelte';

mount(Page, { target: document.body });
