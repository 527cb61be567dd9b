import { isStringEmpty } from '../../common/values';
import { textOrRethrow, type Reason } from '../../core/server/failures';
import { uploadDeviceFile, uploadFile } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { takePhoto } from '../../platform/phone';
import { FormErrors, FormState } from '../../ui';
import { startScan } from '../camera';
import { lookUp, pathOfObject, readLookup, type Lookup } from '../lookup';
import { Queue } from '../queue.svelte';
import type { BarcodeSearchResult } from '../records';
import { rules } from '../rules';

const labels = texts({
  sending: ['Barcode wird gesendet.', 'Barcode will be sent.', "Code-barres en cours d'envoi."],
  nothingChosen: rules.lookupTakesText
    ? [
        'Bitte wählen Sie ein Bild aus oder geben Sie einen Barcode ein.',
        'Please select an image or enter a barcode.',
        'Veuillez sélectionner une image ou saisir un Code-barres.',
      ]
    : ['Bitte wählen Sie ein Bild aus', 'Select an Image'],
  invalid: ['Die ermittelte ID ist ungültig.', 'This is not a valid I.D. '],
});

/** One opening of the menu's lookup: a code, in whatever form, leads to the screen of its object. */
export class LookupForm extends FormState {
  images = $state.raw<readonly (File | string)[]>([]);
  code = $state('');
  /** Codes are not sent like the input of a form, which would lock it against the next one. */
  readonly searches = new Queue<{ name: string }>(({ name }) => this.#search(name));
  /** Nothing is saved here: the next code can be scanned while this one is looked up. */
  override readonly errors = new FormErrors();

  /** `onfound` is called where the object shows already. */
  constructor(readonly onfound: () => void) {
    super();
  }

  override close(): void {
    super.close();
    this.searches.close();
  }

  async uploadBarcode(): Promise<void> {
    const [image] = this.images;
    if (image) await this.#upload(image);
    else if (!isStringEmpty(this.code)) this.#addSearch(this.code);
    else this.#refuse(labels.nothingChosen);
  }

  async useCamera(): Promise<void> {
    if (rules.lookupScans) {
      return startScan(
        (code) => this.#addSearch(code),
        (text) => this.#inform(text),
      );
    }
    const photo = await takePhoto();
    if (photo) await this.#upload(photo);
  }

  #addSearch(name: string): void {
    this.errors.clear();
    this.searches.add({ name });
  }

  async #search(code: string): Promise<void> {
    try {
      this.#follow(await lookUp(code, this.opening.signal));
    } catch (failure) {
      // Whoever closes the lookup gives up what it was asking for.
      if (this.isOpen) this.#inform(textOrRethrow(failure));
    }
  }

  async #upload(image: File | string): Promise<void> {
    const upload = async (): Promise<void> => {
      this.#inform(labels.sending);
      this.#follow(readLookup(await sendImage(image)));
    };
    await this.send(upload, { staysOpen: true });
  }

  #follow(lookup: Lookup): void {
    if (!this.isOpen) return;
    if (lookup.outcome !== 'found') return this.#refuse(lookup.text);
    const path = pathOfObject(lookup.object);
    if (!path) return this.#refuse(rules.tellsNotFound ? lookup.object.Caption : labels.invalid);
    const isThere = path === router.location;
    // The route changes first, so that the codes behind this one are named on the new screen.
    router.replace(path);
    this.close();
    if (isThere) return this.onfound();
    // The lookup goes with the visit. Until the object shows, there would only be the menu that it was opened from.
    this.sending = 'save';
  }

  #inform(text: Reason): void {
    this.errors.message = { kind: 'plain', lines: [text] };
  }

  #refuse(text: string | null): void {
    this.errors.message = text ? { kind: 'error', lines: [text] } : null;
  }
}

/** A photo lies on the phone, and is known by its address there. */
function sendImage(image: File | string): Promise<BarcodeSearchResult | null> {
  if (typeof image === 'string') return uploadDeviceFile('Common/BarcodeScan', image, { isSave: false });
  const form = new FormData();
  form.append('file', image);
  return uploadFile('Common/BarcodeScan', form, { isSave: false });
}
