import { useState } from 'react';
import { type FieldValues, type UseFormProps, useForm } from 'react-hook-form';
import { joinVersions } from '../typed-text/join-changes.ts';

/** Reset options that keep typed values, and mark them as unsaved, when the record is read again. */
export const KEEP_TYPED = { keepDirtyValues: true, keepDirty: true };
const AFRESH = { keepDirtyValues: false, keepDirty: false };

/**
 * Form for a stored record, given as `values`. Reading the record again never replaces unsaved text, and all else follows
 * the record, also after a save: a colleague may have changed it meanwhile.
 */
export function useStoredForm<Values extends FieldValues, Output = Values>(
  options: Pick<UseFormProps<Values, unknown, Output>, 'values' | 'resolver'>,
) {
  /** The record as it was when a save began. Until that is over, nobody can tell whether a value was set back to it. */
  const [held, hold] = useState<Values>();
  const methods = useForm<Values, unknown, Output>({
    ...options,
    values: held ?? options.values,
    resetOptions: KEEP_TYPED,
  });
  const readForm = () => structuredClone(methods.getValues());
  return {
    methods,
    discard: () => methods.reset(undefined, AFRESH),
    /**
     * Call this with what is sent, and its result once that is over. Text typed in between stays unsaved, and so does all of
     * it when the save has failed.
     */
    beginSave: (sent: Values) => {
      const before = readForm();
      hold(options.values);
      return (_result: unknown, failure: unknown) => {
        hold(undefined);
        if (failure) return;
        const typed = readForm();
        methods.reset(sent, AFRESH);
        methods.reset(joinVersions(before, typed, sent), { ...AFRESH, keepDefaultValues: true });
      };
    },
  };
}
