import { e_Table } from '../core/enumerations';
import { byVersion } from '../core/versions';

export const rules = byVersion<{
  /** Documents go one by one, each with a name that the user must give. */
  takesOneDocument: boolean;
  /** The documents' name can become that of their files. */
  namesFiles: boolean;
  /** How a request names a kind of object, where not by its id. */
  tableNames: Partial<Record<number, string>>;
  captionMissing: string;
}>({
  '6.0': {
    takesOneDocument: true,
    namesFiles: false,
    tableNames: { [e_Table.TableProject]: 'project' },
    captionMissing: 'Please enter a Name',
  },
  '6.3': { captionMissing: 'Please enter a name' },
  '6.5': { takesOneDocument: false, tableNames: {} },
  '6.6': { namesFiles: true },
});
