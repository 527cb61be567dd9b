/*
 * Shows one party, which is a lead or an address with or without a chosen contact, and opens
 * activities in a dialog. `load` only fetches the record and returns it as a subject; `enter`
 * makes the `ShownParty` from it and starts its first tab. That object receives the controller as
 * its opener of activities. After a save, the dialog's callback tells the party then shown what
 * was saved and from where it was opened.
 */
import { ActivityDialog } from '../activities';
import type { AddressDetails, LeadDetails } from '../addresses';
import type { Key } from '../common/answers/newestAnswer.svelte';
import { entryKey } from '../common/entryKey';
import { commonLabels } from '../common/labels';
import { pathSegment } from '../common/links/pathSegment';
import { e_Table } from '../core/enumerations';
import { getData } from '../core/server/requests';
import type { Screen, Visit } from '../core/routing/router.svelte';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { labels } from './labels';
import { rules } from './rules';
import { ShownParty, type ActivityOpener, type Origin } from './shownParty.svelte';
import { captionOf, partyOf, type Subject } from './subject';

export { default as view } from './AddressDetail.svelte';

export class Controller implements Screen<Subject | null>, ActivityOpener {
  /** Missing where the server has answered with no record. */
  party = $state.raw<ShownParty>();
  dialog = $state.raw<ActivityDialog>();
  readonly drafts = keptOverLogin(this, 'dialog');
  readonly titleUrl = rules.titleNamesParty ? '#/addressbook' : undefined;

  get title(): string {
    return (
      (rules.titleNamesParty && this.party && captionOf(this.party.subject)) || commonLabels.LabelAddress
    );
  }

  /**
   * Does not use `party`: `load` never sets it, so after a failure it could still be that of an
   * earlier visit.
   */
  get whenFailed() {
    return { title: commonLabels.LabelAddress, titleUrl: this.titleUrl };
  }

  async load({ params: { adress_id, contact_id, lead_id }, signal }: Visit): Promise<Subject | null> {
    // A lead id takes precedence over the other two parameters.
    if (lead_id) {
      const record = await getData<LeadDetails | null>(`leads/details/${pathSegment(lead_id)}`, {}, signal);
      return record ? { kind: 'lead', record } : null;
    }
    const path = `addresses/details/${pathSegment(adress_id)}`;
    // A contact is fetched through its address: address 7 with contact 3 asks for
    // `addresses/details/7` with `idcontact` 3.
    const record = await getData<AddressDetails | null>(
      path,
      contact_id ? { idcontact: contact_id } : {},
      signal,
    );
    return record ? { kind: contact_id ? 'contact' : 'address', record } : null;
  }

  enter({ signal }: Visit, subject: Subject | null): void {
    // Without a record `party` is cleared, so the title falls back to the general label and no tab
    // is loaded.
    this.party = subject ? new ShownParty(subject, this, signal) : undefined;
    void this.party?.loadFirstTab();
  }

  openActivity(IdActivity: number, origin?: Origin): Promise<void> {
    this.dialog = new ActivityDialog({ ...this.#dialogOptions(origin), IdActivity });
    return this.dialog.loaded;
  }

  /**
   * A new activity has no row it was opened from, so it counts as coming from the activities list.
   */
  showAddActivity(): Promise<void> {
    const party = this.party && partyOf(this.party.subject);
    this.dialog = new ActivityDialog({ ...this.#dialogOptions('activities'), party });
    return this.dialog.loaded;
  }

  #dialogOptions(origin: Origin | undefined) {
    return {
      showleads: this.party?.isLead,
      partyCaption: labels.LabelContact,
      // `this.party` is read when the save is done, because a login in between has begun a new visit.
      onsaved: (Id: Key) => this.party?.reloadAfterSave(origin, entryKey({ IdT: e_Table.TableActivity, Id })),
    };
  }
}
