import type { ReactNode } from 'react';

/** The frame of a screen: names the window after it. */
export function Page({ title, children }: { title: string; children: ReactNode }) {
  return (
    <>
      <title>{`${title} | Noterra`}</title>
      {children}
    </>
  );
}
