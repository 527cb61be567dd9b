/*
 * Runs the item screen: the catalogue, the item that shows, and the dialogs opened from it. `load`
 * prepares catalogue and item without touching the state, `enter` puts them in place and `leave`
 * drops them. Later picks go through `loadItemDetails`, which replaces the item and has `retry`
 * load it. Uploads and saved activities report back late, so they look up their item through
 * `#shown`.
 */
import { Dialog } from '../common/dialog.svelte';
import { pathSegment } from '../common/links/pathSegment';
import { screenTitles } from '../common/screenTitles';
import { App } from '../core/app.svelte';
import { e_Table } from '../core/enumerations';
import { hooks } from '../core/globals';
import { router, type Screen, type Visit } from '../core/routing/router.svelte';
import { keptOverLogin } from '../core/session/interruption.svelte';
import { MultiUploadController } from '../uploads';
import { WorkflowDialog } from '../workflow';
import { ItemCatalogue } from './catalogue/catalogue.svelte';
import { OpenedItem } from './item.svelte';
import type { ItemDetails, ItemTreeRow } from './records';
import { rules } from './rules';
import { WorkshopForm } from './workshop.svelte';

export { default as view } from './Items.svelte';

/**
 * Handed from `load` to `enter`. The item is undefined where the location names none.
 */
type Loaded = [catalogue: ItemCatalogue, item: OpenedItem | undefined];

export class Controller implements Screen<Loaded> {
  /** Missing between two visits. */
  catalogue = $state.raw<ItemCatalogue>();
  /**
   * Raw state tracks only the replacing of the item; `OpenedItem` has reactive fields of its own.
   */
  item = $state.raw<OpenedItem>();
  workshop = $state.raw<Dialog<WorkshopForm>>();
  workflow = $state.raw<WorkflowDialog>();
  readonly drafts = keptOverLogin(this, 'workshop', 'workflow');

  /**
   * Falls back to the screen's title while the details are on their way or have no caption.
   */
  get title(): string {
    return (rules.titleNamesItem && this.itemDetailModel?.Caption) || screenTitles.items;
  }

  get sidePanel(): Screen['sidePanel'] {
    return this.catalogue?.sidePanel;
  }

  get allowServiceAdd(): boolean {
    return App.GlobalWebSettings?.AllowServiceAdd === true;
  }

  get itemDetailModel(): ItemDetails | undefined {
    return this.item?.details;
  }

  /** For customizing scripts, which may also show a tree of their own. */
  get itemsModel(): readonly ItemTreeRow[] | undefined {
    return this.catalogue?.list.answer?.answer;
  }

  /**
   * Builds a new tree, so what the user had opened or closed starts over. Null gives an empty
   * tree, and between two visits nothing happens.
   */
  set itemsModel(rows: ItemTreeRow[] | null) {
    if (this.catalogue) this.catalogue.list.answer = this.catalogue.treeOf(rows);
  }

  /** For customizing scripts: a text that they write is searched. */
  get itemsSearchValue(): string {
    return this.catalogue?.itemsSearchValue ?? '';
  }

  set itemsSearchValue(text: string) {
    if (!this.catalogue) return;
    this.catalogue.itemsSearchValue = text;
    void this.catalogue.list.load();
  }

  async load({ params: { stockitem_id, device_id }, signal }: Visit): Promise<Loaded> {
    const item = stockitem_id
      ? new OpenedItem(pathSegment(stockitem_id), device_id && pathSegment(device_id))
      : undefined;
    // The item is not given the visit's signal, so an aborted visit has to close it here.
    signal.addEventListener('abort', () => item?.close());
    const options = { listTypes: rules.listTypes, onpick: (id: number) => this.loadItemDetails(id) };
    // Both load side by side. The item uses `load` rather than `show`, so a failure in a necessary
    // part rejects the whole visit instead of showing in the item's place.
    const [catalogue] = await Promise.all([ItemCatalogue.load(options, signal), item?.load()]);
    return [catalogue, item];
  }

  enter(_visit: Visit, [catalogue, item]: Loaded): void {
    this.catalogue = catalogue;
    this.item = item;
  }

  leave(): void {
    this.item?.close();
    this.catalogue = this.item = undefined;
  }

  /**
   * Where `router.overtake` returns true, the method ends with the panel closed but the current
   * item and location untouched. Otherwise the old item is closed before the new one takes its
   * place, and that has to happen before `retry`, which reads the item from the field.
   */
  async loadItemDetails(IdStockType: number): Promise<void> {
    if (this.catalogue) this.catalogue.isPanelOpen = false;
    const id = pathSegment(String(IdStockType));
    if (router.overtake(`/items/${id}`)) return;
    router.writeLocation(`/items/${id}`);
    this.item?.close();
    this.item = new OpenedItem(id);
    await this.retry();
  }

  /** The same item once more, with the day and the box that the user has chosen. */
  async retry(): Promise<void> {
    // Kept in a constant, since another pick can replace `this.item` during the wait. The second
    // hook then runs only if the item that was loaded here is still open.
    const { item } = this;
    await item?.show(() => hooks.customItemsControllerAfterItemModelSet(this));
    if (item?.isOpen) hooks.customItemsControllerLoadItemDetails(this);
  }

  showSelectFileModal({ IdStockType: id }: ItemDetails): void {
    // Looked up when the upload ends, not when it starts, so the documents are reloaded only if
    // the item still shows.
    const onFinished = () => this.#shown(id)?.reloadDocuments();
    new MultiUploadController({ table: e_Table.TableItem, id, onFinished }).open();
  }

  openCreateService({ IdStockType }: ItemDetails): Promise<void> {
    // Takes away the notice of an activity saved earlier, before a new one is begun.
    if (this.item) this.item.showServiceSaved = false;
    const options = {
      IdStockType,
      IdStockItem: this.item?.device?.IdStockItem,
      onsaved: (hadFiles: boolean) => this.#serviceSaved(IdStockType, hadFiles),
    };
    this.workshop = new Dialog((opening) => WorkshopForm.open(opening, options));
    return this.workshop.loaded;
  }

  /**
   * The notice needs the item to be showing still, while the workflow dialog needs only files and
   * a catalogue, that is, a visit that has not ended.
   */
  #serviceSaved(IdStockType: number, hadFiles: boolean): void {
    const item = this.#shown(IdStockType);
    if (item) item.showServiceSaved = true;
    if (hadFiles && this.catalogue) this.workflow = new WorkflowDialog();
  }

  /** The open item, if it is still this one. An upload takes time, and the user may have gone on to another item. */
  #shown(IdStockType: number): OpenedItem | undefined {
    // Compares the id from the details, as the item's own `id` can be a string. Until a new item's
    // details have arrived, nothing matches.
    return this.itemDetailModel?.IdStockType === IdStockType ? this.item : undefined;
  }
}
