import { hashKey } from '@tanstack/react-query';
import { array, boolean, type InferType, object, string } from 'yup';
import type { ChangedMeanwhile } from '../../ui/typed-text/changed-meanwhile.ts';
import { joinChanges } from '../../ui/typed-text/join-changes.ts';
import '../../ui/form/unique-rule.ts';
import { newEntryId } from '../../ui/form/use-entries.ts';
import { hasText } from '../../ui/text.ts';
import { categoryFields } from '../category-fields.ts';
import type { MeetingType } from '../meeting-types.ts';
import { templateFields, UNIQUE_TEMPLATES } from '../template-fields.ts';
import { uniqueTypeName } from '../type-name.ts';
import { LONGEST_PAGE } from '../type-rules.ts';

const pageEntry = object({
  id: string().required(),
  name: string().required(),
  text: string()
    .defined()
    .max(LONGEST_PAGE, `Page must be less than ${LONGEST_PAGE} characters`)
    .test('filled', 'Page cannot be empty', hasText),
});

const categoryEntry = object({ id: string().required(), ...categoryFields });

const templateEntry = object({
  ...templateFields,
  upload: boolean().required(),
  email: boolean().required(),
});

export const meetingTypeSchema = (otherTypes: MeetingType[]) =>
  object({
    meetingTypeName: uniqueTypeName('Meeting type name', otherTypes),
    activityType: string().nullable().defined(),
    noteDestination: string().nullable().defined(),
    autoLinkContact: boolean().required(),
    availableTeamWide: boolean().required(),
    pages: array(pageEntry).required(),
    noteTemplate: object({
      categories: array(categoryEntry)
        .required()
        .unique('Category names must be unique', ({ name }) => name),
      email: boolean().required(),
    }),
    documentTemplates: array(templateEntry)
      .required()
      .unique(UNIQUE_TEMPLATES, ({ name }) => name),
  });

type MeetingTypeValues = InferType<ReturnType<typeof meetingTypeSchema>>;
export type ScriptPage = MeetingTypeValues['pages'][number];
export type NoteCategory = MeetingTypeValues['noteTemplate']['categories'][number];
export type TemplateEntry = MeetingTypeValues['documentTemplates'][number];

export const toFormValues = (type: MeetingType): MeetingTypeValues => ({
  meetingTypeName: type.name,
  activityType: type.activityType ?? '',
  noteDestination: type.noteDestination ?? '',
  autoLinkContact: type.autoLinkContact ?? true,
  availableTeamWide: type.scope === 'team',
  pages: (type.script?.pages ?? []).map((text, index) => ({
    id: newEntryId(),
    name: `Page ${index + 1}`,
    text,
  })),
  noteTemplate: {
    categories: (type.noteTemplate?.categories ?? []).map((category) => ({ ...category, id: newEntryId() })),
    email: type.noteTemplate?.email ?? false,
  },
  documentTemplates: type.documentTemplates.map((template) => ({ ...template, id: newEntryId() })),
});

const withoutId = <Entry extends { id: string }>({ id: _, ...entry }: Entry) => entry;

const toMeetingType = (values: MeetingTypeValues) => ({
  name: values.meetingTypeName,
  scope: values.availableTeamWide ? ('team' as const) : ('account' as const),
  activityType: values.activityType,
  noteDestination: values.noteDestination,
  autoLinkContact: values.autoLinkContact,
  script: { pages: values.pages.map(({ text }) => text) },
  noteTemplate: { ...values.noteTemplate, categories: values.noteTemplate.categories.map(withoutId) },
  documentTemplates: values.documentTemplates.map(withoutId),
});

/**
 * The fields to store: only those that the member changed, since colleagues may have changed others
 * meanwhile.
 */
export function changesTo(
  opened: MeetingTypeValues,
  values: MeetingTypeValues,
  now: MeetingTypeValues,
  refusal?: ChangedMeanwhile,
): Partial<MeetingType> {
  const stored: Partial<MeetingType> = toMeetingType(now);
  const joined = joinChanges(toMeetingType(opened), toMeetingType(values), toMeetingType(now), refusal);
  const isChanged = ([field, value]: [string, unknown]) =>
    hashKey([value]) !== hashKey([stored[field as keyof MeetingType]]);
  return Object.fromEntries(Object.entries(joined).filter(isChanged));
}
