import { useEffect, useEffectEvent } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { isTextHeld } from './held-text.ts';
import { joinVersions } from './join-changes.ts';
import { guardPage } from './page-guard.ts';

const unsaved = new Map<string, () => unknown>();
const kept = new Map<string, unknown>();
let releasePage: (() => void) | undefined;

/** Lets the browser ask before the page closes while text is kept, since it would be lost with the page. */
function guardKept(): void {
  releasePage?.();
  releasePage = kept.size > 0 ? guardPage() : undefined;
}

/** Keeps all unsaved text. Call it before something urgent, such as a call, replaces the screen. */
export function keepUnsavedText(): void {
  for (const [place, read] of unsaved) kept.set(place, read());
  guardKept();
}

/** Whether words would be lost with the session: they stand on the page, or wait for the one that a call has replaced. */
export const isTextUnsaved = () => isTextHeld() || kept.size > 0;

export function forgetKeptText(): void {
  kept.clear();
  guardKept();
}

/** Lets `keepUnsavedText` keep a place's text, and restores it when the place is opened again. */
export function useKeptText<Text>(
  place: string,
  text: { isUnsaved: boolean; read: () => Text; restore: (text: Text) => void },
): void {
  const restore = useEffectEvent(text.restore);
  useEffect(() => {
    if (kept.has(place)) restore(kept.get(place) as Text);
    if (kept.delete(place)) guardKept();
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
      // Where nothing was typed, a colleague's changes since then stay.
      reset(joinVersions(stored, typed, getValues()), { keepDefaultValues: true, keepDirty: false }),
  });
}
