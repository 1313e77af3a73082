import { type ReactNode, useEffect } from 'react';
import { HIDDEN_FROM_SIGHT } from '../ui/hidden-from-sight.ts';

let region: HTMLElement | undefined;

/** Tells screen readers a page's title. By themselves they do so only for pages that the browser loads. */
function announce(title: string): void {
  if (region) {
    region.textContent = title;
    return;
  }
  const host = document.body.appendChild(document.createElement('div'));
  // Fixed, since it would make every page a little higher than the window.
  Object.assign(host.style, HIDDEN_FROM_SIGHT, { position: 'fixed', top: '0' });
  region = document.createElement('div');
  region.ariaLive = 'polite';
  // In a shadow tree, so that searching and copying the page's text leave it out.
  host.attachShadow({ mode: 'closed' }).append(region);
}

/** Frame of a screen, which gives the window its title. */
export function Page({ title, children }: { title: string; children: ReactNode }) {
  useEffect(() => announce(title), [title]);
  return (
    <>
      <title>{`${title} | Noterra`}</title>
      {children}
    </>
  );
}
