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
  const methods = useForm<Values, unknown, Output>({ ...options, resetOptions: KEEP_TYPED });
  const discard = () => methods.reset(undefined, AFRESH);
  const readForm = () => structuredClone(methods.getValues());
  return {
    methods,
    discard,
    /** Call this when sending, and its result once the change is stored. Text typed in between stays unsaved. */
    beginSave: () => {
      const before = structuredClone(methods.formState.defaultValues) as Values;
      const sent = readForm();
      return () => {
        const typed = readForm();
        discard();
        // The record may have been read again by now, or not yet.
        const stored = joinVersions(before, readForm(), sent);
        methods.reset(stored, AFRESH);
        methods.reset(joinVersions(sent, typed, stored), { ...AFRESH, keepDefaultValues: true });
      };
    },
  };
}
