import type { FieldSuggestion } from '../../../src/fields/fields.ts';
import { formatValue } from '../../../src/fields/format-value.ts';
import { askForParts, FAITHFUL, unlessRefused } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { countriesWith } from '../amounts/name-currency.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { isGuestHeard, notesOf, notesText, speechOf, type TeamTexts } from '../reading/passages.ts';
import { personOf, talkMaterial } from '../reading/talk-material.ts';
import { findPlainValues, findValues, type Proposals } from './fill-fields.ts';
import { type AskedField, findNamedValues, isMoney } from './from-labels.ts';
import { formFor, takeValues } from './from-model.ts';

/** What the record holds, with the names of its fields. */
const recordText = (fields: AskedField[]): string =>
  fields
    .flatMap(({ type, schema, label, value }) => {
      // Persons' values are texts.
      const stored = typeof value === 'string' ? value : '';
      const text = formatValue({ type: type === 'salary' ? 'money' : type, schema }, value, stored);
      const time = Object(value).timeframe ?? '';
      return text ? [`${label ?? schema.description}: ${text} ${time}`.trim()] : [];
    })
    .join('\n');

/** Task in which a model learns whose record it is. */
function taskFor(meeting: TeamTexts, record: string): string {
  const person = personOf(meeting);
  return [
    `Fill in the fields of the recruiter's record${person ? ` of ${person}` : ''} from this meeting. ${FAITHFUL}`,
    'Copy “words_that_show_it” from <transcript> or <notes>, word for word.',
    meeting.contactType === 'contact' &&
      `${person} works at a client: “Job Title” is what they do themselves, not whom they are looking for.`,
    record &&
      '<record> is what the record holds. Where the meeting says the same, write it as it stands there.',
  ]
    .filter(Boolean)
    .join('\n');
}

/** Amounts that people have typed, unless they have changed them since. `findSure` finds what notes surely tell. */
function findTypedMoney(
  fields: AskedField[],
  meeting: TeamTexts,
  found: Proposals,
  findSure: typeof findPlainValues,
): Proposals {
  const meetingNotes = (meeting.meetingNotes ?? []).flatMap((note) =>
    note.manualNote ? [{ ...note, combinedNote: note.manualNote }] : [],
  );
  // People seldom type the currency, which the talk may have told the model.
  const { currency = '' } = Object.values(found).find(isMoney) ?? {};
  const countries = [...countriesWith(currency), ...(meeting.countries ?? [])];
  const typed = findSure(fields, { ...meeting, meetingNotes, speechData: null, countries });
  // "95k" may have become "95,000".
  const standing = new Set(findNumbers(notesText(meeting)).flatMap(({ value }) => [value, value * 1000]));
  return Object.fromEntries(
    Object.entries(typed).filter(([, value]) => isMoney(value) && standing.has(value.amount ?? 0)),
  );
}

/**
 * Values that a model finds for fields, in their form. Amounts that were typed come first. Undefined where there is no model, or
 * nothing to read. Without `findSure`, nobody looks at the values: these have to stand in the talk or the notes, and of fields
 * that a team has made itself, only their names tell surely what they ask for.
 */
async function askForValues(
  models: Models,
  fields: AskedField[],
  meeting: TeamTexts,
  findSure?: typeof findPlainValues,
): Promise<Proposals | undefined> {
  const isAnythingKnown = notesOf(meeting).length + speechOf(meeting).length > 0;
  if (!models.settings.languageModel || !isAnythingKnown) return undefined;
  const record = recordText(fields);
  const material = { ...talkMaterial(meeting), notes: notesText(meeting), record };
  const ask = async () => {
    const written = await askForParts(models, taskFor(meeting, record), material, formFor(fields));
    const isUnseen = !findSure;
    const told = material.transcript + material.notes + (isUnseen ? '' : material.attached);
    const found = takeValues(fields, written, meeting.countries, { told, isUnseen });
    return { ...found, ...findTypedMoney(fields, meeting, found, findSure ?? findNamedValues) };
  };
  return unlessRefused(ask(), () => undefined);
}

/** Values that nobody will look at: those that notes name beyond doubt, and a model's. */
export async function findSureValues(
  models: Models,
  fields: AskedField[],
  meeting: TeamTexts,
): Promise<Proposals> {
  const named = findNamedValues(fields, meeting);
  // Somebody else may have spoken in the person's place.
  return isGuestHeard(meeting) ? { ...named, ...(await askForValues(models, fields, meeting)) } : named;
}

/**
 * Proposes values for fields from notes and transcript. `isFinal` is false where a model may find more another time. The
 * caller checks whether the values fit their fields.
 */
export async function proposeValues(
  models: Models,
  fields: FieldSuggestion[],
  meeting: TeamTexts,
): Promise<{ values: Proposals; isFinal: boolean }> {
  const written = await askForValues(models, fields, meeting, findPlainValues).catch((error) => {
    if (error instanceof ModelFailure) return undefined;
    throw error;
  });
  if (!written) return { values: findValues(fields, meeting), isFinal: false };
  // What a model has left out isn't guessed by rules.
  return { values: { ...findNamedValues(fields, meeting), ...written }, isFinal: true };
}
