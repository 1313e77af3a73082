import type { Context } from './routing.ts';

/**
 * Address of the interface, in the form in which the caller has it open; without a request, the usual one. Values that
 * the path has no place for follow as its query.
 */
export function interfaceLink(
  { request, settings }: Pick<Context, 'settings'> & Partial<Pick<Context, 'request'>>,
  path: string,
  values: Record<string, string> = {},
): string {
  const [first = '', ...others] = settings.interfaceOrigins;
  // Browsers name the page's origin only where it differs from the request's, or something is changed.
  const asking = request && (request.headers.get('origin') ?? new URL(request.url).origin);
  const origin = others.find((other) => other === asking) ?? first;
  const filled = path.replace(/\{(\w+)\}/g, (_, name: string) => encodeURIComponent(values[name] ?? ''));
  const query = new URLSearchParams(Object.entries(values).filter(([name]) => !path.includes(`{${name}}`)));
  return `${origin}${filled}${query.size > 0 ? `?${query}` : ''}`;
}
