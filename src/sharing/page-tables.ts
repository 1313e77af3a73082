import type { Scope } from '../core/scope-catalogue.ts';

/** Rules of submittals for interface and service; the file imports no code, so that both can read it. */

/** Lifetimes of a link to a page; the first is the default. */
export const EXPIRY_OPTIONS = [
  { label: '1 Day', value: '1d', days: 1 },
  { label: '3 Days', value: '3d', days: 3 },
  { label: '1 Week', value: '1w', days: 7 },
  { label: '1 Month', value: '30d', days: 30 },
  { label: '6 Months', value: '180d', days: 180 },
] as const;

export const LAYOUT_OPTIONS = ['stacked', 'feature', 'uniform', 'mixed'] as const;

export type LayoutId = (typeof LAYOUT_OPTIONS)[number];

export const isLayoutId = (value: string): value is LayoutId =>
  (LAYOUT_OPTIONS as readonly string[]).includes(value);

export const MOST_DESCRIPTION = 300;

/** Title of an item whose snippet or document is gone. */
export const UNAVAILABLE = 'Resource Unavailable';

/** The scope that an action needs; for other members' pages and meetings it is the team's. */
export function getSharablePageScope(
  action: 'view' | 'edit' | 'delete',
  ownerId: string | undefined,
  currentUserId: string | undefined,
): Scope {
  return `shareable-pages.${action}${ownerId === currentUserId ? '' : '_team'}`;
}
