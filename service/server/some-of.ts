/**
 * Rule for a change whose parts may each be left out: one of the named must be there, or any. Otherwise words that an
 * older application sends under another name would count as saved, and be gone.
 */
export const someOf = (...names: string[]) =>
  [
    'some',
    'Nothing that can be saved was sent.',
    (sent: object | null | undefined): boolean =>
      Object.entries(sent ?? {}).some(
        ([name, part]) => part !== undefined && (names.length === 0 || names.includes(name)),
      ),
  ] as const;
