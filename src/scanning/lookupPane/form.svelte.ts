import { isStringEmpty } from '../../common/values';
import { getAjaxErrorText } from '../../core/server/failures';
import { RequestFailure, uploadDeviceFile, uploadFile } from '../../core/server/requests';
import { router } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { takePhoto } from '../../platform/phone';
import { FormErrors, FormState } from '../../ui';
import { startScan } from '../camera';
import { lookUp, pathOfObject, readLookup, type Lookup } from '../lookup';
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
  /** Nothing is saved here: the next code can be scanned while this one is looked up. */
  override readonly errors = new FormErrors();

  constructor(readonly onfound: () => void) {
    super();
  }

  async uploadBarcode(): Promise<void> {
    const [image] = this.images;
    if (image) await this.#upload(image);
    else if (!isStringEmpty(this.code)) await this.#search(this.code);
    else this.#refuse(labels.nothingChosen);
  }

  async useCamera(): Promise<void> {
    if (rules.lookupScans) {
      return startScan(
        (code) => this.#search(code),
        (text) => this.#inform(text),
      );
    }
    const photo = await takePhoto();
    if (photo) await this.#upload(photo);
  }

  #search(code: string): Promise<void> {
    return this.#open(() =>
      lookUp(code, this.opening.signal).catch((failure: unknown) => {
        if (!(failure instanceof RequestFailure)) throw failure;
        this.#inform(getAjaxErrorText(failure));
        return undefined;
      }),
    );
  }

  #upload(image: File | string): Promise<void> {
    return this.#open(async () => {
      this.#inform(labels.sending);
      return readLookup(await sendImage(image));
    });
  }

  async #open(ask: () => Promise<Lookup | undefined>): Promise<void> {
    const follow = async (): Promise<void> => {
      const lookup = await ask();
      if (!lookup || !this.isOpen) return;
      if (lookup.outcome !== 'found') return this.#refuse(lookup.text);
      const path = pathOfObject(lookup.object);
      if (!path) return this.#refuse(rules.tellsNotFound ? lookup.object.Caption : labels.invalid);
      this.onfound();
      router.replace(path);
    };
    await this.send(follow, { staysOpen: true });
  }

  #inform(text: string): void {
    this.errors.message = { kind: 'plain', lines: [text] };
  }

  #refuse(text: string | null): void {
    this.errors.message = text ? { kind: 'error', lines: [text] } : null;
  }
}

/** A photo lies on the phone, and is known by its address there. */
function sendImage(image: File | string): Promise<BarcodeSearchResult | null> {
  if (typeof image === 'string') return uploadDeviceFile('Common/BarcodeScan', image);
  const form = new FormData();
  form.append('file', image);
  return uploadFile('Common/BarcodeScan', form);
}
