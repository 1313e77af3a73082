import { useEffect, useEffectEvent } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { joinVersions } from './join-changes.ts';

const unsaved = new Map<string, () => unknown>();
const kept = new Map<string, unknown>();

/** Called before a screen is left for something that can't wait until its text is saved. */
export function keepUnsavedText(): void {
  for (const [place, read] of unsaved) kept.set(place, read());
}

export const forgetKeptText = () => kept.clear();

/** Has a text that was kept stand in its place again once that is opened next. */
export function useKeptText<Text>(
  place: string,
  text: { isUnsaved: boolean; read: () => Text; restore: (text: Text) => void },
): void {
  const restore = useEffectEvent(text.restore);
  useEffect(() => {
    if (kept.has(place)) restore(kept.get(place) as Text);
    kept.delete(place);
  }, [place]);
  const { isUnsaved, read } = text;
  useEffect(() => {
    if (!isUnsaved) return;
    unsaved.set(place, read);
    return () => {
      unsaved.delete(place);
    };
  }, [place, isUnsaved, read]);
}

export function useKeptForm<Values extends FieldValues, Output>(
  place: string,
  isDirty: boolean,
  { getValues, reset, formState: { defaultValues } }: UseFormReturn<Values, unknown, Output>,
): void {
  useKeptText(place, {
    isUnsaved: isDirty,
    read: () => ({ typed: getValues(), stored: defaultValues as Values }),
    restore: ({ typed, stored }) =>
      // What a colleague has changed meanwhile stays where nothing was typed.
      reset(joinVersions(stored, typed, getValues()), { keepDefaultValues: true, keepDirty: false }),
  });
}
