import { type FieldValues, type UseFormProps, useForm } from 'react-hook-form';

/** Reset options that keep typed values, and mark them as unsaved, when the record is read again. */
export const KEEP_TYPED = { keepDirtyValues: true, keepDirty: true };
const AFRESH = { keepDirtyValues: false, keepDirty: false };

/** Form for a stored record, given as `values`. Reading the record again never replaces unsaved text. */
export function useStoredForm<Values extends FieldValues, Output = Values>(
  options: Pick<UseFormProps<Values, unknown, Output>, 'values' | 'resolver'>,
) {
  const methods = useForm<Values, unknown, Output>({ ...options, resetOptions: KEEP_TYPED });
  return {
    methods,
    discard: () => methods.reset(undefined, AFRESH),
    /** Call this when sending, and its result with the stored values. Text typed in between stays. */
    beginSave: () => {
      const sent = JSON.stringify(methods.getValues());
      return (stored: Values) => {
        const typed = methods.getValues();
        methods.reset(stored, AFRESH);
        if (JSON.stringify(typed) !== sent) methods.reset(typed, { ...AFRESH, keepDefaultValues: true });
      };
    },
  };
}
