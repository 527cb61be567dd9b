import { mount } from 'svelte';
import FilePicker from './FilePicker.svelte';
import { Picker } from './picker.svelte';
import type { PickerSettings } from './settings';

/** Draws the picker in place of all that the element holds. No arrow function: hosts also call it with `new`. */
export function zoSharepointFileSelect(element: Element, settings?: PickerSettings | null): void {
  const picker = settings ? new Picker(settings) : undefined;
  element.replaceChildren();
  mount(FilePicker, { target: element, props: { picker } });
  if (!picker) throw new Error("'settings' parameter was not set.");
  void picker.start();
}
