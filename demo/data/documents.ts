import type { Address } from './addresses';
import type { Item } from './items';
import type { Project } from './projects';
import { Table } from './table';

export interface Document {
  Id: number;
  Caption: string;
  Description: string;
  Filename: string;
  IsImage: boolean;
  /** The object that it belongs to, by table id and id. */
  table: number;
  object: number;
  /** What was uploaded; the others are drawn when somebody looks. */
  file?: File;
}

export const tableIds = { address: 1, stocktype: 2, project: 3, job: 4, stockitem: 10, service: 16 };

/** What hangs on an item shows on its public page, to anybody. */
export const isPublished = ({ table }: Document): boolean => table === tableIds.stocktype;

/** The pictures of the staff come first, so that each has the id of the person. */
export function makeDocuments(
  staff: Address[],
  items: Table<Item, 'IdStockType'>,
  projects: Table<Project, 'IdProject'>,
): Table<Document, 'Id'> {
  const documents = new Table<Document, 'Id'>('Id');
  const add = (table: number, object: number, Caption: string, Filename: string): Document =>
    documents.add({ Caption, Description: '', Filename, IsImage: Filename.endsWith('.svg'), table, object });

  for (const { IdAddress, PrimaryContact } of staff) {
    add(
      tableIds.address,
      IdAddress,
      `${PrimaryContact?.FirstName} ${PrimaryContact?.Surname}`,
      'portrait.svg',
    );
  }
  for (const { IdStockType, Caption } of items.values()) {
    // Nobody has taken a picture of the small parts.
    if (!/cable|leg|Extension/.test(Caption)) {
      add(tableIds.stocktype, IdStockType, Caption, 'front.svg');
      add(tableIds.stocktype, IdStockType, `${Caption}, in its case`, 'case.svg');
    }
    add(tableIds.stocktype, IdStockType, 'Safety notes', 'safety.txt');
  }
  for (const { IdProject } of projects.values()) {
    add(tableIds.project, IdProject, 'Floor plan', 'floor-plan.svg');
    add(tableIds.project, IdProject, 'Schedule', 'schedule.txt');
  }
  return documents;
}
