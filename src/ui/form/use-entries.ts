import { useEffect, useEffectEvent, useState } from 'react';
import { type FieldError, get, useFieldArray, useFormContext, useFormState, useWatch } from 'react-hook-form';

/** Entry of a list in a form. The id exists only on the page and is never sent. */
export interface FormEntry {
  id: string;
}

export const newEntryId = () => crypto.randomUUID();

/** A list in a form, with one entry selected for editing. */
export function useEntries<Entry extends FormEntry>(name: string) {
  const { control, trigger } = useFormContext();
  const { append, remove, move } = useFieldArray({ control, name, keyName: 'key' });
  const entries: Entry[] = useWatch({ control, name });
  const { errors, submitCount } = useFormState({ control, name });
  const [selectedId, select] = useState(entries[0]?.id);

  const found: (Partial<FieldError> & { root?: FieldError; [index: number]: unknown }) | undefined = get(
    errors,
    name,
  );
  const isWrong = (index: number) => Boolean(found?.[index]);
  const selectedIndex = entries.findIndex(({ id }) => id === selectedId);

  const showWrongEntry = useEffectEvent(() => {
    const wrong = entries.find((_, index) => isWrong(index));
    if (wrong && !isWrong(selectedIndex)) select(wrong.id);
  });
  useEffect(() => {
    if (submitCount > 0) showWrongEntry();
  }, [submitCount]);

  /** Error of the list as a whole. */
  const listError = found?.root?.message ?? found?.message;
  // When an entry changes, the form checks only that entry; the list's error would stay.
  const checkList = useEffectEvent(() => listError && trigger(name));
  useEffect(() => {
    if (entries) void checkList();
  }, [entries]);

  return {
    entries,
    selectedIndex,
    select,
    move,
    isWrong,
    listError,
    add: (entry: Entry) => {
      append(entry, { shouldFocus: false });
      select(entry.id);
    },
    /** Removes an entry and selects its neighbour on the given side, else the one on the other. */
    remove: (index: number, side: 'before' | 'after') => {
      const [before, after] = [entries[index - 1], entries[index + 1]];
      select((side === 'before' ? (before ?? after) : (after ?? before))?.id);
      remove(index);
    },
  };
}

export type Entries<Entry extends FormEntry> = ReturnType<typeof useEntries<Entry>>;
