/** Where the stand-in for Microsoft is found, and the names that it knows. */

export const AzureSettings = { TenantID: 'dreiland', ApplicationID: 'zelvano-demo' };
export const channel = { TeamsTeamID: 'productions', TeamsChannelID: '19:tour@thread.tacv2' };
export const library = { site: 'events', drive: 'documents', folderOfTour: 'tour' };

export const loginPath = '/microsoft/login';
export const graphPath = '/microsoft/graph/v1.0';

/** The same server under this machine's other name, which to a browser is another origin, as Microsoft is. */
export function otherOrigin(host = 'localhost'): string {
  const url = new URL(`http://${host}`);
  url.hostname = url.hostname === '127.0.0.1' ? 'localhost' : '127.0.0.1';
  return url.origin;
}

/** Writes the stand-in's addresses into a start page that was asked of `host`. */
export function withStandIn(page: string, host: string | undefined): string {
  const origin = otherOrigin(host);
  return page
    .replace('data-microsoft-login=""', `data-microsoft-login="${origin}${loginPath}"`)
    .replace('data-microsoft-graph=""', `data-microsoft-graph="${origin}${graphPath}/"`);
}
