import type { SaveResponse } from './records';

/** The session is gone: nothing was sent. The page's own handler leads to the login. */
export class AccTErr extends Error {
  override readonly name = 'AccTErr';
}

/** A request that was sent and failed, or a save that the server refused. */
export class RequestFailure extends Error {
  override readonly name = 'RequestFailure';

  constructor(
    /** 0 when no answer came. */
    readonly status: number,
    readonly statusText: string,
    readonly responseJSON?: unknown,
    readonly headers = new Headers(),
  ) {
    super(`${status} ${statusText}`);
  }

  /** The refused save's answer, with the marks of its inputs. */
  get answer(): SaveResponse | undefined {
    const body = this.responseJSON as SaveResponse | null | undefined;
    return body?.Success === false ? body : undefined;
  }
}
