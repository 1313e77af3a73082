import type { Files } from './files.ts';
import { Refusal } from './refusal.ts';
import { aForm, type SendsForm } from './routing.ts';

/** Answer with a stored picture's bytes; empty where there is none. */
export async function answerPicture(files: Files, name: string): Promise<Response> {
  if (!(await files.exists(name))) return new Response('');
  return files.answer(name, { 'Content-Type': 'image/png' });
}

/** Bound of routes that take a picture: cut out of a file of 2 MB, it can be many times as large. */
export const PICTURE_BOUND = { megabytes: 60 };

const PNG_START = Buffer.from('89504e470d0a1a0a', 'hex');

/** Form that a request sends, and the PNG file that it brings in a field. */
export async function readPicture(
  { body }: SendsForm,
  field: string,
): Promise<{ form: FormData; picture: File }> {
  const form = await body(aForm);
  const picture = form.get(field);
  const isPng =
    picture instanceof File &&
    PNG_START.equals(Buffer.from(await picture.slice(0, PNG_START.length).arrayBuffer()));
  if (!isPng) throw new Refusal(400, 'validation_error', 'A PNG picture is missing');
  return { form, picture };
}
