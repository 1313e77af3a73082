import type { SelectOption } from '../../ui/select-option.ts';
import { containsText } from '../../ui/text.ts';
import type { MeetingType } from '../meeting-types.ts';

export type TypeSortOrder = 'custom' | 'lastUpdated' | 'firstUpdated' | 'asc' | 'desc';

export const SORT_OPTIONS: SelectOption<TypeSortOrder>[] = [
  { label: 'Custom', value: 'custom' },
  { label: 'Last updated (newest first)', value: 'lastUpdated' },
  { label: 'Last updated (oldest first)', value: 'firstUpdated' },
  { label: 'A - Z', value: 'asc' },
  { label: 'Z - A', value: 'desc' },
];

export const STATUS_FILTER_OPTIONS: SelectOption[] = [
  { label: 'Published', value: 'published' },
  { label: 'Archived', value: 'archived' },
  { label: 'Draft', value: 'draft' },
];

export interface TypeFilters {
  search: string;
  sortOrder: TypeSortOrder;
  /** Chosen values; an empty list lets every type pass. */
  statuses: string[];
  creators: string[];
}

export const NO_FILTERS: TypeFilters = { search: '', sortOrder: 'custom', statuses: [], creators: [] };

/** The status by which a type is filtered; an archived draft counts as archived. */
export const statusOf = ({ disabled, status }: Pick<MeetingType, 'disabled' | 'status'>) =>
  disabled ? 'archived' : status;

/** Whether a type passes the filters. Choosing every member is the same as choosing none. */
function filterMeetingTypes(
  type: MeetingType,
  { search, statuses, creators }: TypeFilters,
  memberCount: number,
): boolean {
  if (!containsText(type.name, search)) return false;
  if (statuses.length > 0 && !statuses.includes(statusOf(type))) return false;
  const isChoice = creators.length > 0 && creators.length < memberCount;
  return !isChoice || (type.createdBy !== null && creators.includes(type.createdBy));
}

const byUpdate = (a: MeetingType, b: MeetingType) => Date.parse(a.$updatedAt) - Date.parse(b.$updatedAt);
const { compare } = new Intl.Collator(undefined, { numeric: true });

/** Comparison for a stable sort; "custom" keeps the team's own order. */
function sortMeetingTypes(a: MeetingType, b: MeetingType, sortOrder: TypeSortOrder): number {
  switch (sortOrder) {
    case 'lastUpdated':
      return byUpdate(b, a);
    case 'firstUpdated':
      return byUpdate(a, b);
    case 'asc':
      return compare(a.name, b.name);
    case 'desc':
      return compare(b.name, a.name);
    default:
      return 0;
  }
}

/** The types to show, in their order. The team's default always comes first. */
export function arrangeTypes(types: MeetingType[], filters: TypeFilters, memberCount: number): MeetingType[] {
  const isFirst = (type: MeetingType) => Number(type.default && type.scope === 'team');
  return types
    .filter((type) => filterMeetingTypes(type, filters, memberCount))
    .sort((a, b) => isFirst(b) - isFirst(a) || sortMeetingTypes(a, b, filters.sortOrder));
}
