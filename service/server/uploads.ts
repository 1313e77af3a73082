import { isTooLarge } from '../../src/ui/chosen-file.ts';
import { Refusal } from './refusal.ts';
import type { Context } from './routing.ts';

/** Form that a request sends, and the document that it brings as "file". */
export async function readUpload({
  request,
}: Pick<Context, 'request'>): Promise<{ form: FormData; file: File }> {
  const form = await request.formData().catch(() => undefined);
  const file = form?.get('file');
  if (!form || !(file instanceof File)) throw new Refusal(400, 'validation_error', 'A file is missing');
  if (isTooLarge(file)) throw new Refusal(413, 'file_too_large');
  return { form, file };
}
