import type { ComponentProps, FormEvent } from 'react';
import { type FieldValues, FormProvider as FormState, type UseFormReturn } from 'react-hook-form';
import { useNeededPage } from '../typed-text/page-guard.ts';

interface Props<Values extends FieldValues, Output> extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  methods: UseFormReturn<Values, unknown, Output>;
  /** Called only when every rule passes. */
  onSubmit: (values: Output) => unknown;
}

/** A form whose fields are the bound inputs (`RHF...`) inside it. */
export function FormProvider<Values extends FieldValues, Output = Values>({
  methods,
  onSubmit,
  ...form
}: Props<Values, Output>) {
  useNeededPage(methods.formState.isDirty);
  const submit = (event: FormEvent) => {
    // React passes events from a dialog on to the form that opened it, which must not be submitted too.
    event.stopPropagation();
    return methods.handleSubmit((values) => onSubmit(values))(event);
  };
  return (
    <FormState {...methods}>
      <form noValidate {...form} onSubmit={submit} />
    </FormState>
  );
}
