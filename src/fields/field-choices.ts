import { useSessionStorage } from '../ui/session-storage.ts';
import type { FieldSuggestion, FieldValue } from './fields.ts';

/** Whether a field is ticked at first. "No", 0 and empty are not: they may just not have been mentioned. */
const isProposed = ({ suggested }: FieldSuggestion) => Boolean(suggested);

/**
 * The member's choices among the proposals: ticked fields and corrected values. They outlast another read of the
 * list, and a page that is left or reloaded before the save.
 */
export function useFieldChoices<Field extends FieldSuggestion>(suggestions: Field[], place: string) {
  const [corrections, setCorrections] = useSessionStorage<Record<string, FieldValue>>(
    `fieldValues-${place}`,
    {},
  );
  const [ticks, setTicks] = useSessionStorage<Record<string, boolean>>(`fieldTicks-${place}`, {});
  const isTicked = (field: FieldSuggestion) => ticks[field.id] ?? isProposed(field);
  const ticked = new Set(suggestions.filter(isTicked).map(({ id }) => id));
  const fields = suggestions.map((field) =>
    field.id in corrections ? { ...field, suggested: corrections[field.id] } : field,
  );
  const tickAll = (isOn: boolean) => setTicks(Object.fromEntries(fields.map(({ id }) => [id, isOn])));
  return {
    fields,
    ticked,
    toggle: (id: string) => setTicks({ ...ticks, [id]: !ticked.has(id) }),
    tickAll,
    /** Corrects a value; the field's tick stays as it is. */
    correct: (id: string, value: FieldValue) => {
      setCorrections({ ...corrections, [id]: value });
      setTicks({ ...ticks, [id]: ticked.has(id) });
    },
    /** Forgets the corrections that were saved. Others stay, and open proposals are ticked anew. */
    settle: (saved: FieldSuggestion[]) => {
      const isOpen = ([id, value]: [string, unknown]) =>
        !saved.some((field) => field.id === id && field.value === value);
      setCorrections((before) => Object.fromEntries(Object.entries(before).filter(isOpen)));
      setTicks({});
    },
  };
}
