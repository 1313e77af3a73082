import { type ReactNode, useCallback, useState } from 'react';
import { createPortal } from 'react-dom';

function Place({ holder }: { holder: HTMLElement }) {
  const take = useCallback((place: HTMLElement | null) => place?.append(holder), [holder]);
  return <div ref={take} />;
}

/**
 * Contents that can move to another place on the page without losing what was typed into them. Render
 * `contents` after all places, so that each content starts within the page.
 */
export function useMovable<Name extends string>(parts: Record<Name, ReactNode>) {
  const names = Object.keys(parts) as Name[];
  const [holders] = useState(() => {
    const made = {} as Record<Name, HTMLElement>;
    for (const name of names) made[name] = document.createElement('div');
    return made;
  });
  return {
    /** Places for the parts; nothing where a part is missing. */
    places: Object.fromEntries(
      names.map((name) => [name, parts[name] && <Place holder={holders[name]} />]),
    ) as Record<Name, ReactNode>,
    contents: names.map((name) => createPortal(parts[name], holders[name], name)),
  };
}
