/** Requests to other services, by their whole address. They never see the session's token. */
import { toJson } from './requests';
import { formBody } from '../session/grants';
import { requestRules, send, type Query } from './transport';

/**
 * An empty token leaves the `Authorization` header out altogether, since spreading an empty string
 * adds nothing.
 */
const json = (token: string) => ({
  'Content-Type': 'application/json; charset=utf-8',
  ...(token && { Authorization: `Bearer ${token}` }),
});

/**
 * The token is whatever the caller holds for that service; nothing is filled in when it is
 * missing.
 */
export function getExternalData<Answer>(address: string, query?: Query, token = ''): Promise<Answer> {
  return send(address, { headers: json(token), query, timeOut: requestRules.timeOut });
}

export function postExternalData<Answer>(address: string, body: unknown, token = ''): Promise<Answer> {
  const exchange = { method: 'POST', headers: json(token), body: toJson(body) } as const;
  return send(address, { ...exchange, timeOut: requestRules.timeOut });
}

/**
 * Unlike the token of the JSON requests, `authorization` is sent as it is, so the caller has to
 * include the scheme, such as `Bearer`.
 */
export function postExternalFormData<Answer>(
  address: string,
  fields: Record<string, string>,
  authorization = '',
): Promise<Answer> {
  const headers = {
    'Content-Type': 'application/x-www-form-urlencoded;charset=utf-8',
    ...(authorization && { Authorization: authorization }),
  };
  return send(address, { method: 'POST', headers, body: formBody(fields), timeOut: requestRules.timeOut });
}

/** One portion of a file, with the headers that say which. */
export function putFileExternalData<Answer>(
  address: string,
  body: Blob,
  headers: Record<string, string>,
): Promise<Answer> {
  // Has the longer-running uploads' own time limit. No header is added here, so the content type
  // too is up to the caller.
  return send(address, { method: 'PUT', headers, body, timeOut: requestRules.uploadTimeOut });
}
