/** The public page about an item. It starts nothing of the client: no session, no settings, no storage. */
import '../ui/theme.css';
import { mount } from 'svelte';
import BarcodeInfo from './BarcodeInfo.svelte';
import { askForDetails, registerErrorHandler } from './server';

registerErrorHandler();
void askForDetails(location.search.slice(1)).then((props) => {
  document.body.replaceChildren();
  mount(BarcodeInfo, { target: document.body, props });
});
