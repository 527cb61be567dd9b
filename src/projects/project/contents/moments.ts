import { commonLabels } from '../../../common/labels';
import { getFormatedString } from '../../../core/culture';
import { json2date } from '../../../core/wireDates';
import type { Column } from '../../../ui';

interface Dated {
  StartDate?: string | null;
  EndDate?: string | null;
}

const when = (text: string | null | undefined) => getFormatedString(json2date(text), 'g');

/** The last two columns of a list of things that take time. */
export const periodColumns = <Row extends Dated>(): Column<Row>[] => [
  { caption: commonLabels.LabelStartDate, width: '10rem', text: ({ StartDate }) => when(StartDate) },
  { caption: commonLabels.LabelEndDate, width: '10rem', text: ({ EndDate }) => when(EndDate) },
];

/** The same for a compact row. */
export const periodText = ({ StartDate, EndDate }: Dated): string =>
  [when(StartDate), when(EndDate)].filter(Boolean).join(' - ');
