import { type MixedSchema, mixed } from 'yup';

/** Parts of a request that the interface sends for other deployments of the service. Handlers don't get them here. */
export const unneeded = <Name extends string>(...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, mixed().strip()])) as unknown as Record<
    Name,
    // biome-ignore lint/suspicious/noExplicitAny: nobody looks at them.
    MixedSchema<any>
  >;
