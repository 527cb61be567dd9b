/*
 * Shows the views of one project or address and opens the objects that the user chooses there.
 * load turns the ids of the visit into a subject, and enter builds a ViewsLayout around it, or
 * none if there is no subject. Clicks on rows, entries of their menus and the page's own button
 * then lead either to a command for the desktop program or to a new browser window. The layout's
 * attempt runs these steps, so that a failed request shows above the views.
 */
import { lookUpLinkByTableId } from '../../common/links/links';
import { pathSegment } from '../../common/links/pathSegment';
import { App } from '../../core/app.svelte';
import { e_Table } from '../../core/enumerations';
import { getData, saveData } from '../../core/server/requests';
import { NothingToShow, type Screen, type Visit } from '../../core/routing/router.svelte';
import { texts } from '../../core/language/texts';
import { GenericMenu, placeOf } from '../menuTree.svelte';
import { targetEntries, targetsOf, type Target } from './rowMenu';
import { ViewsLayout, type ViewObject } from './viewsLayout.svelte';

export { default as view } from './LayoutPage.svelte';

const labels = texts({
  openProject: ['Projekt öffnen', 'Open Project', 'Ouvrir Projet'],
  openAddress: ['Adresse öffnen', 'Open address', "Ouvrir l'adresse"],
  noProject: [
    'Das Projekt wurde nicht gefunden.',
    'The project was not found.',
    "Le Projet n'a pas été trouvé.",
  ],
  noAddress: ['Adresse wurde nicht gefunden.', 'Address not found.', 'Adresse introuvable.'],
});

/**
 * Serves as a key beside the e_Table members, so an object with IdT 17 sends openpurchaseorder.
 */
const purchaseOrders = 17;

/** What the page opens: the desktop program's command, and whether this client has a screen for it. */
const kinds: Partial<Record<number, { command: string; hasScreen: boolean }>> = {
  [e_Table.TableAddress]: { command: 'openaddress', hasScreen: true },
  [e_Table.TableItem]: { command: 'openitem', hasScreen: true },
  [e_Table.TableProject]: { command: 'openproject', hasScreen: true },
  [e_Table.TableJob]: { command: 'openjob', hasScreen: true },
  [e_Table.TableActivity]: { command: 'openactivity', hasScreen: true },
  [e_Table.TableLead]: { command: 'openlead', hasScreen: false },
  [purchaseOrders]: { command: 'openpurchaseorder', hasScreen: false },
};

/** The project or address whose layout the page shows. */
interface Subject extends ViewObject {
  type: 'project' | 'address';
  context: { idp: string } | { ida: string };
}

async function loadProject(idp: string, signal: AbortSignal): Promise<Subject | undefined> {
  type Project = { IdProject: number; AllowDashboardView?: boolean } | null;
  const project = await getData<Project>(`projects/details/${pathSegment(idp)}`, {}, signal);
  if (!project) throw new NothingToShow(labels.noProject);
  // A missing flag counts as a refusal. The page then gets no subject and so no layout, whereas a
  // missing project throws.
  if (!project.AllowDashboardView) return undefined;
  // The context keeps the id as the text it came in, while Id is the number from the server's
  // answer, as ViewObject needs it.
  return { type: 'project', context: { idp }, IdT: e_Table.TableProject, Id: project.IdProject };
}

async function loadAddress(ida: string, signal: AbortSignal): Promise<Subject | undefined> {
  type Address = { IdAddress: number; AllowCRMView?: boolean } | null;
  const address = await getData<Address>(`addresses/details/${pathSegment(ida)}`, {}, signal);
  if (!address) throw new NothingToShow(labels.noAddress);
  if (!address.AllowCRMView) return undefined;
  return { type: 'address', context: { ida }, IdT: e_Table.TableAddress, Id: address.IdAddress };
}

/** The server hands it on to the user's desktop program. */
function sendCommand(command: string, id: number): Promise<unknown> {
  return saveData('Common/SendCommand', {
    ClientType: 1,
    IdClient: 0,
    Command: `zelvano:${command}?id=${id}`,
  });
}

/** The longest time between the two clicks of a double click. */
const doubleClickTime = 500;

/** The layout of a project or an address, on a page of its own that the desktop program opens. */
export class Controller implements Screen<Subject | undefined> {
  layout = $state.raw<ViewsLayout>();
  menu = $state.raw<GenericMenu>();
  #subject = $state.raw<Subject>();
  /**
   * The empty text equals no object's key, so the first click is never taken for a second one.
   */
  #lastOpened = { object: '', at: 0 };

  async load({ params, signal }: Visit): Promise<Subject | undefined> {
    const { project_id = '', address_id = '' } = params;
    // A missing id becomes 0 and text that is no number becomes NaN, and neither is above 0. If
    // both ids are given, the project wins.
    if (Number(project_id) > 0) return loadProject(project_id, signal);
    return Number(address_id) > 0 ? loadAddress(address_id, signal) : undefined;
  }

  enter({ signal }: Visit, subject: Subject | undefined): void {
    this.#subject = subject;
    this.menu = undefined;
    // The layout starts loading as soon as it is made. Its allowEdit needs an explicit false while
    // the settings are missing, because ViewsLayout reads undefined as permission. With
    // inclCnxExtCalls the row menus offer both targets.
    this.layout =
      subject &&
      new ViewsLayout({
        type: subject.type,
        context: { ...subject.context, inclCnxExtCalls: true },
        allowEdit: App.GlobalWebSettings?.AllowProjectDashboardConfig === true,
        signal,
        onopen: (IdT, Id) => this.#openOnce({ IdT, Id }),
        oncommand: (command, object, target) => this.onContextMenuClicked(command, object, target),
      });
  }

  get LabelOpenObject(): string {
    return this.#subject?.type === 'project' ? labels.openProject : labels.openAddress;
  }

  openObject(event: MouseEvent): void {
    const subject = this.#subject;
    if (!subject) return;
    // Without a prefix the names of the entries are the targets themselves, which is what the cast
    // below relies on.
    const tree = { Childs: targetEntries(['webapp', 'Zelvano']) };
    this.menu = new GenericMenu(tree, placeOf(event), (target) =>
      this.layout?.attempt(() => this.openTableObjects(subject, target as Target)),
    );
  }

  /** A row stays in place after a click, and many give it a second one: that means it once. */
  async #openOnce({ IdT, Id }: ViewObject): Promise<void> {
    // Must be read before the next line overwrites it.
    const { object, at } = this.#lastOpened;
    this.#lastOpened = { object: `${IdT} ${Id}`, at: performance.now() };
    // Ignored clicks also renew the time: clicks on one row at 0, 400 and 800 ms open it once, as
    // each gap is below 500. A click on another row opens that one at once.
    const isSecondClick = object === this.#lastOpened.object && this.#lastOpened.at - at < doubleClickTime;
    if (!isSecondClick) await this.openTableObjects({ IdT, Id }, 'Zelvano');
  }

  async openTableObjects({ IdT, Id }: ViewObject, target: Target): Promise<void> {
    const kind = kinds[IdT];
    // A table that is not in kinds opens nothing. A lead opens only through the command, since it
    // has no screen here.
    if (kind && target === 'Zelvano') await sendCommand(kind.command, Id);
    else if (kind?.hasScreen) {
      // Without a link nothing opens. The signal is the visit's, handed on through the layout's
      // options.
      const link = await lookUpLinkByTableId(IdT, Id, this.layout?.options.signal);
      // The screens are those of the main page, at the root of this server.
      if (link) window.open(`${location.origin}/${link}`, '_blank', 'noopener');
    }
  }

  async onContextMenuClicked(command: string, object: ViewObject, target: Target): Promise<void> {
    // Commands that neither target can carry out end here without a message.
    if (targetsOf(command).length === 0) return;
    // Apart from MatEdit, the command's name no longer matters from here on: the object's table
    // decides what opens.
    if (command !== 'MatEdit') await this.openTableObjects(object, target);
    else if (target === 'Zelvano') await sendCommand('openbillofitems', object.Id);
    else await this.openTableObjects({ IdT: e_Table.TableJob, Id: object.Id }, target);
  }
}
