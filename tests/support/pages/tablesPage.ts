import '../../../src/ui/theme.css';
import { mount } from 'svelte';
import Tables from './Tables.svelte';

declare global {
  interface Window {
    /** Replaces the rows of the tables "Jobs" and "Details" by these numbers. */
    reloadRows(from: number, length: number): void;
  }
}

mount(Tables, { target: document.body });
