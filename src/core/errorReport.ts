import { phone } from '../platform/phone';
import { App } from './app.svelte';
import { errorQuery } from './errorQuery';
import { getAccessKey, getAccessToken } from './session/loginData';
import { requestRules, sendToApi } from './server/transport';

const secretsInAddresses =
  /(\b(?:access_token|access_key|refresh_token|code|password|totp)=|#\/(?:tca)?login\/)[^&\s"'#?)]+/gi;

/** Removes tokens and keys, because reports end up in logs. */
function withoutSecrets(text: string): string {
  const secrets = [getAccessToken(), App.readLocal('refreshToken'), getAccessKey()];
  return secrets
    .filter((secret) => secret.length > 7) // a short one would tear words apart
    .reduce((rest, secret) => rest.replaceAll(secret, '…'), text)
    .replace(secretsInAddresses, '$1…');
}

/** Tells the server's log about an error. Nobody waits for it, and it never fails. */
export function sendErrorReport(message = 'ErrorMsg not defined.', stack = 'ErrorObj not defined.'): void {
  const client = phone ? ` (${phone.device.system} AppVersion: ${App.AppVersion})` : '';
  const [text, trace] = [withoutSecrets(message), withoutSecrets(stack)];
  console.error('errMessage: ', text, ' ; errorTrace: ', trace);
  if (!App.AccessServer) return;
  const exchange = { method: 'POST', timeOut: requestRules.timeOut, isBackground: true } as const;
  sendToApi(`Common/LogError/?${errorQuery(text, trace, client)}`, getAccessToken(), exchange).catch(
    () => undefined,
  );
}
