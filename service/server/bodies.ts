import { beside } from './beside.ts';
import type { Files } from './files.ts';
import { inTurn } from './in-turn.ts';
import { readForm } from './read-form.ts';
import { Refusal } from './refusal.ts';

// Reads what requests bring, without holding up others or filling the memory.

const thread = beside<typeof import('./read-form.ts')>(new URL('./read-form.ts', import.meta.url));

/** Longest body in bytes that is kept in memory while it arrives, and read at once. */
const SHORT = 128 * 1024;

/** Longest body of which several are in memory at once. Only pictures are longer, and these are stored in a moment. */
const LARGE = 32 * 1024 * 1024;

/** Most fields of a form. */
const MOST_FIELDS = 100;

/** Most levels of a list or record that is sent here. One with thousands can be read but not stored. */
const MOST_LEVELS = 100;

/** Most values for each megabyte that a route takes. Checking each against a schema takes far longer than reading it. */
const MOST_VALUES = 20_000;

const [QUOTE, BACKSLASH, COMMA] = Buffer.from('"\\,');
const [OPENINGS, ENDS] = [Buffer.from('[{'), Buffer.from(']}')];

/** Whether JSON has more values or levels than anybody sends. It is told before they are made. */
function isEndless(json: Uint8Array, megabytes: number): boolean {
  const most = MOST_VALUES * Math.max(1, megabytes);
  let [values, levels] = [0, 0];
  for (let place = 0; place < json.length; place++) {
    const sign = json[place]!;
    if (sign === QUOTE) {
      for (place++; place < json.length && json[place] !== QUOTE; place++)
        if (json[place] === BACKSLASH) place++;
    } else if (sign === COMMA) values++;
    else if (OPENINGS.includes(sign)) {
      values++;
      levels++;
    } else if (ENDS.includes(sign)) levels--;
    if (values > most || levels > MOST_LEVELS) return true;
  }
  return false;
}

function parseJson(json: Buffer, megabytes: number): unknown {
  if (isEndless(json, megabytes)) throw new Refusal(400, 'validation_error');
  try {
    return JSON.parse(json.toString());
  } catch {
    return undefined;
  }
}

const typeOf = ({ headers }: Request) => headers.get('content-type') ?? '';

async function parseForm(sent: Buffer<ArrayBuffer>, type: string): Promise<FormData | undefined> {
  const fields = await (sent.length > SHORT ? thread.readForm : readForm)(sent, type);
  if (!fields || fields.length > MOST_FIELDS) return undefined;
  const form = new FormData();
  for (const [key, value] of fields) {
    if (typeof value === 'string') form.append(key, value);
    else form.append(key, new File([value.bytes], value.name, { type: value.type }));
  }
  return form;
}

/** What a request has sent, as a form or as the value that its JSON tells; undefined where it is something else. */
export interface Body {
  form: () => Promise<FormData | undefined>;
  json: (megabytes: number) => Promise<unknown>;
  /** Waits until all of it has arrived. */
  whole: () => Promise<unknown>;
}

const bodyOf = (request: Request, arrive: () => Promise<Buffer<ArrayBuffer>>): Body => ({
  form: async () => parseForm(await arrive(), typeOf(request)),
  json: async (megabytes) =>
    typeOf(request).startsWith('multipart/') ? undefined : parseJson(await arrive(), megabytes),
  whole: arrive,
});

/**
 * Does some work with what a request sends. A long body waits on the disk until all of it has arrived, and of each sender's
 * long bodies, one at a time is in memory. Of the largest, it's one of all senders'.
 */
export function withBody<Result>(
  files: Files,
  request: Request,
  sender: string | undefined,
  work: (body: Body) => Promise<Result>,
): Promise<Result> {
  if (!(Number(request.headers.get('content-length')) > SHORT)) {
    let arriving: Promise<Buffer<ArrayBuffer>> | undefined;
    return work(bodyOf(request, () => (arriving ??= request.arrayBuffer().then(Buffer.from<ArrayBuffer>))));
  }
  return files.onceArrived(request.body as ReadableStream<Uint8Array>, (read) => {
    const workOnSent = async () => {
      const sent = await read();
      return work(bodyOf(request, async () => sent));
    };
    const isLarge = Number(request.headers.get('content-length')) > LARGE;
    return inTurn(`long bodies of ${sender}`, () =>
      isLarge ? inTurn('large bodies', workOnSent) : workOnSent(),
    );
  });
}
