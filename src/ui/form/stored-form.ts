import { type FieldValues, type UseFormProps, useForm } from 'react-hook-form';

/** What was typed stays, and counts as unsaved, when the record is read again. */
export const KEEP_TYPED = { keepDirtyValues: true, keepDirty: true };
const AFRESH = { keepDirtyValues: false, keepDirty: false };

/** A form over a stored record, given as its `values`. No later read takes away what was typed and not saved yet. */
export function useStoredForm<Values extends FieldValues, Output = Values>(
  options: Pick<UseFormProps<Values, unknown, Output>, 'values' | 'resolver'>,
) {
  const methods = useForm<Values, unknown, Output>({ ...options, resetOptions: KEEP_TYPED });
  return {
    methods,
    discard: () => methods.reset(undefined, AFRESH),
    /** Call it when sending, and what it gives with the values that were stored: what was typed meanwhile stays. */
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
