import { isTooLarge } from '../../src/ui/chosen-file.ts';
import { Refusal } from './refusal.ts';
import { aForm, type SendsForm } from './routing.ts';

/** Form that a request sends, and the document that it brings as "file". */
export async function readUpload({ body }: SendsForm): Promise<{ form: FormData; file: File }> {
  const form = await body(aForm);
  const file = form.get('file');
  if (!(file instanceof File)) throw new Refusal(400, 'validation_error', 'A file is missing');
  if (isTooLarge(file)) throw new Refusal(413, 'file_too_large');
  return { form, file };
}
