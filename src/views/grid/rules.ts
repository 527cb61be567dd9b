/*
 * Ties to a version how data are fetched and which two features hold.
 */
import { getBigData, getData } from '../../core/server/requests';
import { byVersion } from '../../core/versions';

export const rules = byVersion({
  '6.0': { read: getData, hasActionCell: true, savesAdditionalProps: false },
  '6.7': { read: getBigData, hasActionCell: false, savesAdditionalProps: true },
});
