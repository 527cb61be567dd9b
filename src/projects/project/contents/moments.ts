import { dateText } from '../../../common/time/dateTexts';
import { commonLabels } from '../../../common/labels';
import type { Column } from '../../../ui';

interface Dated {
  StartDate?: string | null;
  EndDate?: string | null;
}

/** The last two columns of a list of things that take time. */
export const periodColumns = <Row extends Dated>(): Column<Row>[] => [
  { caption: commonLabels.LabelStartDate, width: '10rem', text: ({ StartDate }) => dateText(StartDate) },
  { caption: commonLabels.LabelEndDate, width: '10rem', text: ({ EndDate }) => dateText(EndDate) },
];

/** The same for a compact row, which has no dash where one of the two is missing. */
export const knownPeriodText = ({ StartDate, EndDate }: Dated): string =>
  [dateText(StartDate), dateText(EndDate)].filter(Boolean).join(' - ');
