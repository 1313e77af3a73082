import type { Context } from './routing.ts';

/** Address of the interface, in the form in which the caller has it open. */
export function interfaceLink(
  { request, settings }: Pick<Context, 'request' | 'settings'>,
  path: string,
  query: Record<string, string>,
): string {
  const [first = '', ...others] = settings.interfaceOrigins;
  const origin = others.find((other) => other === request.headers.get('origin')) ?? first;
  return `${origin}${path}?${new URLSearchParams(query)}`;
}
