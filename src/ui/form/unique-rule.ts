import { ArraySchema, addMethod, type Flags } from 'yup';

declare module 'yup' {
  interface ArraySchema<
    // biome-ignore lint/suspicious/noExplicitAny: the merged declaration must repeat yup's own.
    TIn extends any[] | null | undefined,
    TContext,
    TDefault = undefined,
    TFlags extends Flags = '',
  > {
    /** Fails if two elements map to the same value. The error belongs to the list, not to an element. */
    unique(message: string, mapper: (element: NonNullable<TIn>[number]) => unknown): this;
  }
}

addMethod(ArraySchema, 'unique', function (message: string, mapper: (element: unknown) => unknown) {
  return this.test('unique', message, (list) => {
    const values = (list ?? []).map(mapper);
    return new Set(values).size === values.length;
  });
});
