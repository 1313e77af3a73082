import { type ReactNode, useEffect } from 'react';
import { HIDDEN_FROM_SIGHT } from '../ui/hidden-from-sight.ts';

let region: HTMLElement | undefined;

/** Screen readers name a page that the browser loads, but not one that takes its place later. */
function announce(title: string): void {
  if (region) {
    region.textContent = title;
    return;
  }
  const host = document.body.appendChild(document.createElement('div'));
  Object.assign(host.style, HIDDEN_FROM_SIGHT);
  region = document.createElement('div');
  region.ariaLive = 'polite';
  // Apart from the page, whose text is searched and copied.
  host.attachShadow({ mode: 'closed' }).append(region);
}

/** The frame of a screen: names the window after it. */
export function Page({ title, children }: { title: string; children: ReactNode }) {
  useEffect(() => announce(title), [title]);
  return (
    <>
      <title>{`${title} | Noterra`}</title>
      {children}
    </>
  );
}
