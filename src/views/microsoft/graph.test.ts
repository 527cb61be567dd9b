/*
 * Checks the Graph calls against mocked request functions: how addresses are put together, how a
 * file is cut into portions, and what a refused portion leads to. `requestAccessToken` answers at
 * once with a fixed token, which the expected calls then contain.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { AzureConfig } from './config';
import { GraphApiIntegration } from './graph';

const drive = { siteId: 's', driveId: 'd' };
const items = 'https://graph.microsoft.com/v1.0/sites/s/drives/d/items';
/**
 * Has to equal `portionLength` in `graph.ts`, since the ranges expected below are reckoned from
 * it.
 */
const portion = 5_242_880;

const getData = vi.fn<AzureConfig['getData']>();
const postData = vi.fn<AzureConfig['postData']>();
const putFileData = vi.fn<AzureConfig['putFileData']>();
const graph = new GraphApiIntegration({
  tenantID: 't',
  applicationID: 'a',
  redirectURL: '',
  useInAppBrowser: false,
  localStorage: { getItem: () => null, setItem: vi.fn() },
  getData,
  postData,
  putFileData,
  postFormData: vi.fn(),
  getXHRErrorMessage: () => 'Error 403',
  requestAccessToken: (_scopes, answer) => answer('token'),
});

/**
 * A space, `#`, `?` and `%` would each break or change the address if the name went in unencoded.
 */
const fileOf = (size: number) => new File([new Uint8Array(size)], 'No #1? 100%.pdf');

beforeEach(() => {
  // The reset also drops the mocks' answers, so the session's address is set again for each test.
  vi.resetAllMocks();
  postData.mockResolvedValue({ uploadUrl: 'https://up.example/1' });
});

test('ids and options stand in the addresses as Graph reads them', async () => {
  await graph.GetLastChannelMessages('team', '19:a@b', 0);
  await graph.GetDriveItem(drive, '', 'id,name');
  await graph.GetDriveItems(drive, 'f', {
    requestThumbnails: true,
    selectFields: 'id',
    filterQuery: 'a eq 1',
  });
  expect(getData.mock.calls).toEqual([
    ['https://graph.microsoft.com/v1.0/teams/team/channels/19:a@b/messages?$expand=replies&$top=20', 'token'],
    [`${items}/root?$select=id,name`, 'token'],
    [`${items}/f/children?$expand=thumbnails&$select=id&$filter=a%20eq%201`, 'token'],
  ]);
});

// One byte over a portion makes a second request for that single byte; exactly two portions must
// not add an empty third.
test.each([
  [100, ['0-99']],
  [portion + 1, ['0-5242879', '5242880-5242880']],
  [2 * portion, ['0-5242879', '5242880-10485759']],
])('%i bytes go up as %j', async (size, ranges) => {
  await graph.UploadDriveItem(drive, null, fileOf(size));
  expect(postData.mock.calls).toEqual([
    [`${items}/root:/No%20%231%3F%20100%25.pdf:/createUploadSession`, {}, 'token'],
  ]);
  expect(putFileData.mock.calls.map(([, , headers]) => headers)).toEqual(
    ranges.map((range) => ({ 'Content-Range': `bytes ${range}/${size}` })),
  );
});

test("a failed portion ends the upload, with Graph's reason in front", async () => {
  const refusal = { responseJSON: { error: { code: 'quotaLimitReached', message: 'Full.' } } };
  // The file needs three portions. The second is refused, so the third must never be sent.
  putFileData.mockResolvedValueOnce({}).mockRejectedValueOnce(refusal);
  await expect(graph.UploadDriveItem(drive, 'f', fileOf(3 * portion))).rejects.toThrow(
    'quotaLimitReached Full.\nError 403',
  );
  expect(putFileData).toHaveBeenCalledTimes(2);
});
