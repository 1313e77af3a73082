import { object, string } from 'yup';
import { LONGEST_REQUEST, LONGEST_TYPE_NAME } from '../../src/meeting-types/type-rules.ts';
import { later } from '../server/later.ts';
import { Refusal } from '../server/refusal.ts';
import { check, type Sends, type SendsForm, type TeamContext } from '../server/routing.ts';
import { readUpload } from '../server/uploads.ts';
import { readDocument } from '../texts/look-at-document.ts';
import type { Line } from '../texts/read-document.ts';
import {
  templateFromDocument,
  typeFromJob,
  typeFromLibrary,
  writeScript,
  writeTemplate,
} from '../writing/tasks.ts';
import { findLibrary } from './content-library.ts';
import { addType, aNewType } from './type-changes.ts';

const aRequest = object({ prompt: string().trim().max(LONGEST_REQUEST).required() });

export async function generateScript({ body, ...context }: TeamContext & Sends<typeof aRequest>) {
  const { prompt } = await body(aRequest);
  return later(context, async (patient) => {
    const script = await writeScript(patient, prompt);
    if (!script) throw new Refusal(422, 'prompt_forbids');
    return { script };
  });
}

export async function generateTemplate({ body, ...context }: TeamContext & Sends<typeof aRequest>) {
  const { prompt } = await body(aRequest);
  return later(context, async (patient) => {
    const template = await writeTemplate(patient, prompt);
    if (!template) throw new Refusal(422, 'prompt_forbids');
    return { template };
  });
}

const PROBLEMS = {
  picture: 'file_is_picture',
  scan: 'file_is_scan',
  long: 'file_too_long',
  unknown: 'file_unreadable',
} as const;

async function readLines(file: File): Promise<Line[]> {
  const found = await readDocument(new Uint8Array(await file.arrayBuffer()));
  if ('problem' in found) throw new Refusal(422, PROBLEMS[found.problem]);
  return found.lines;
}

/** Template name from a file's name, without the characters that such names can't have. */
function templateName(fileName: string): string {
  const words = fileName
    .replace(/\.[^.]*$/, '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[^a-zA-Z0-9_]+/g, ' ');
  return words.trim().slice(0, LONGEST_TYPE_NAME) || 'Document';
}

/** Generates a template from a file. It is stored only when the library is saved. */
export async function templateFromFile(context: TeamContext & SendsForm) {
  const { file } = await readUpload(context);
  const [name, lines] = [templateName(file.name), await readLines(file)];
  return later(context, async (patient) => ({ name, value: await templateFromDocument(patient, lines) }));
}

const aTypeFromLibrary = aNewType.shape({ trainingDataId: string().required() });

export async function createFromLibrary(
  context: TeamContext & Sends<typeof aTypeFromLibrary>,
): Promise<string> {
  const { trainingDataId, ...type } = await context.body(aTypeFromLibrary);
  const contents = await typeFromLibrary(findLibrary(context.store, context.params.teamId, trainingDataId));
  return addType(context, { ...type, ...contents });
}

export async function createFromJob(context: TeamContext & SendsForm) {
  const { form, file } = await readUpload(context);
  const type = await check(Object.fromEntries(form), aNewType);
  const lines = await readLines(file);
  return later(context, async (patient) => {
    const contents = await typeFromJob(patient, lines);
    if (!contents)
      throw new Refusal(422, context.settings.languageModel ? 'file_is_no_job' : 'no_job_in_file');
    patient.checkAgain();
    return addType(patient, { ...type, ...contents });
  });
}
