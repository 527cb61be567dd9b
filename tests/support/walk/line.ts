/** Stands between the client and its server, inside the page: that is much cheaper than a route of the browser. */

/** What happens to every answer. */
export type Change = 'nullTexts' | 'emptyLists' | 'markup';

export interface Sent {
  method: string;
  /** Below `api.json/`, with the query. */
  path: string;
  body?: string | undefined;
  /** 0 until the server has answered, and where it was never asked. */
  status: number;
}

export interface Line {
  change?: Change | undefined;
  /** Every request is answered with status 500, or those whose path begins with this text. */
  fails: boolean | string;
  /** While this is there, every request waits in it for its call. */
  held?: (() => void)[] | undefined;
  /** Requests that are held, or were left behind so. */
  waiting: number;
  /** Requests that are neither held nor answered. */
  underWay: number;
  sent: Sent[];
}

declare global {
  interface Window {
    line: Line;
  }
}

/** Runs in the page before the client starts, and is handed over as text. */
export function placeLine(start: Partial<Line>): void {
  const line: Line = (window.line = { fails: false, waiting: 0, underWay: 0, sent: [], ...start });
  const markup = `"'><img data-injected src="/injected"><script data-injected></script>`;
  // Words that the client acts on, and without which it would not get to the texts for people.
  const keys = /^(WebApiVersion|GlobalizeCulture|AccessKey|DialogType|Key|key|ViewName|FieldName|Type)$/;
  const isDate = (text: string) => /^(\d{4}-\d\d-\d\dT|\/Date\()/.test(text);

  // The dashboard asks for it a second after it shows, in the middle of any step.
  const comesByClock = ({ path }: Sent) => path.startsWith('WorkflowMessages/GetNext');

  function changed(this: object, name: string, value: unknown): unknown {
    if (line.change === 'emptyLists') return Array.isArray(value) ? [] : value;
    if (typeof value !== 'string' || isDate(value) || keys.test(name)) return value;
    // A view and a dashboard are asked for by their names.
    if (name === 'Name' && ('ViewType' in this || value.startsWith('Board #'))) return value;
    if (line.change === 'nullTexts') return null;
    if (name === 'GridSettings') return JSON.stringify(JSON.parse(value, changed));
    // The public page's footer and an HTML view, which is the whole answer, are meant to be HTML: a picture may stay.
    if (name === 'Footer' || name === '')
      return `${value}<script data-injected></script><a href="javascript:alert(1)">a</a>`;
    const isAddress = /url|link|homepage|website/i.test(name) || /^(https?:|www\.|\/)/.test(value);
    return isAddress ? 'javascript:alert(1)' : value + markup;
  }

  /** The browser reads a body in tasks of its own, during which a busy page would seem at rest. */
  const answerWith = (text: string, head: ResponseInit): Response =>
    Object.assign(new Response(text, head), { text: () => Promise.resolve(text) });

  async function answerTo(address: string, options: RequestInit, sent: Sent): Promise<Response> {
    const headers = { 'Content-Type': 'application/json' };
    const fails = typeof line.fails === 'string' ? sent.path.startsWith(line.fails) : line.fails;
    if (fails && !comesByClock(sent))
      return answerWith('{"Message":"The line is down."}', { status: 500, headers });
    const answer = await send(address, options);
    sent.status = answer.status;
    const isChanged = line.change && answer.ok && answer.headers.get('Content-Type')?.includes('json');
    const text = await answer.text();
    return answerWith(isChanged ? JSON.stringify(JSON.parse(text, changed)) : text, answer);
  }

  const send = fetch;
  window.fetch = async (address, options = {}) => {
    const path = typeof address === 'string' && address.split('/api.json/')[1];
    // What the page sends by its clock belongs to no step.
    if (!path || /^common\/keepalive/i.test(path)) return send(address, options);
    const body = typeof options.body === 'string' ? options.body : undefined;
    const sent = { method: options.method ?? 'GET', path: path.replace(/[?&]_=\d+$/, ''), body, status: 0 };
    line.sent.push(sent);
    if (line.held && !comesByClock(sent)) {
      line.waiting++;
      await new Promise<void>((resolve, reject) => {
        line.held?.push(resolve);
        options.signal?.addEventListener('abort', () => reject(new Error('Given up')));
      }).finally(() => line.waiting--);
    }
    line.underWay++;
    try {
      return await answerTo(address, options, sent);
    } finally {
      line.underWay--;
    }
  };
}
