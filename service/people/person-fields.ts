import { array, boolean, number, object, string } from 'yup';
import type { FieldType, PersonField } from '../../src/people/field-types.ts';
import { aLine } from '../server/a-line.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import { answerJson, type Sends, type TeamContext } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';

/** Fields that a team defined for its persons, in their order; the id is the team's. */
export const fieldLists = kind<{ fields: PersonField[] }>('person-fields');

export const fieldsOf = (store: Store, teamId: string): PersonField[] =>
  (store.get(fieldLists, teamId)?.fields ?? []).filter(({ key }) => key !== '__proto__');

/** Fields that persons' pages show. */
export const fieldsOnPersons = (store: Store, teamId: string): PersonField[] =>
  fieldsOf(store, teamId).filter(({ hidden, disabled }) => !hidden && !disabled);

export function saveFields(store: Store, teamId: string, fields: PersonField[]): void {
  store.save(fieldLists, teamId, {
    fields: fields.map((field) => ({ ...field, $id: field.$id ?? newId() })),
  });
}

/** List of the team's fields. The interface expects it outside "data". */
export const listFields = ({ store, params }: TeamContext) =>
  answerJson({ fields: fieldsOf(store, params.teamId) });

const aText = aLine().defined();
const aFlag = boolean().default(false);

/** Most fields of a team, since lists of persons come with all of them. */
const MOST_FIELDS = 200;

const someFields = array(
  object({
    $id: string(),
    // Values of persons stand under it.
    key: aLine()
      .required()
      .test('usable', (key) => key !== '__proto__'),
    label: aLine().required(),
    prompt: string().default(''),
    value: string().default(''),
    recordType: string().default('person'),
    hidden: aFlag,
    disabled: aFlag,
    lock: aFlag,
    validation: object({
      type: string<FieldType>().required(),
      nullable: boolean().required(),
      min: number(),
      max: number(),
      options: array(object({ key: aText, label: aText, value: aText })),
      tickers: array(aText),
      minItemLength: number(),
      maxItemLength: number(),
      minItems: number(),
      maxItems: number(),
    }),
  }),
)
  .max(MOST_FIELDS, `A team can have ${MOST_FIELDS} fields.`)
  .required();

/** Replaces the whole list. Keys must differ, since fields of one key would share their values. */
export async function replaceFields({
  store,
  params,
  body,
}: TeamContext & Sends<typeof someFields>): Promise<void> {
  const fields = await body(someFields);
  if (new Set(fields.map(({ key }) => key)).size < fields.length) {
    throw new Refusal(409, 'person_field_exists');
  }
  saveFields(store, params.teamId, fields);
}
