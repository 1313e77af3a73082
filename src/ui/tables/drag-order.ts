import type { Theme } from '@mui/material/styles';
import { type DragEvent, type KeyboardEvent, useState } from 'react';

/** Looks of an entry that can be dragged, and of the one beside which it would land. */
export const dragStyles = ({ palette }: Theme) => ({
  '&[draggable=true]': { cursor: 'grab', userSelect: 'none' as const, '&:active': { cursor: 'grabbing' } },
  '&[data-dragged]': { opacity: 0.5 },
  '&[data-drop=before]': { boxShadow: `inset 0 2px ${palette.primary.main}` },
  '&[data-drop=after]': { boxShadow: `inset 0 -2px ${palette.primary.main}` },
});

/** The entry of the list at which something happened, by its place. */
function placeOf({ target }: { target: EventTarget }): number | undefined {
  // A selected text that is dragged is no element.
  const entry = target instanceof Element ? target.closest<HTMLElement>('[data-place]') : null;
  return entry ? Number(entry.dataset.place) : undefined;
}

/**
 * Lets the entries of a list be dragged into another order, or moved with the arrow keys while their handle has the
 * focus. The list gets `listProps`, each entry `entryProps` and its handle `HANDLE_PROPS`.
 */
export function useDragOrder(onMove: (from: number, to: number) => void) {
  const [dragged, setDragged] = useState<number>();
  const [over, setOver] = useState<number>();
  const end = () => {
    setDragged(undefined);
    setOver(undefined);
  };

  const listProps = {
    onDragStart: (event: DragEvent) => {
      const place = placeOf(event);
      if (place === undefined) return;
      event.dataTransfer.effectAllowed = 'move';
      event.dataTransfer.setData('draggedItemIndex', String(place));
      setDragged(place);
    },
    onDragOver: (event: DragEvent) => {
      // Files and texts from elsewhere are turned away; left alone, a browser would open them in place of the page.
      event.preventDefault();
      event.dataTransfer.dropEffect = dragged === undefined ? 'none' : 'move';
      setOver(placeOf(event));
    },
    onDragLeave: () => setOver(undefined),
    onDrop: (event: DragEvent) => {
      event.preventDefault();
      const place = placeOf(event);
      if (dragged !== undefined && place !== undefined && place !== dragged) onMove(dragged, place);
      end();
    },
    onDragEnd: end,
    onKeyDown: (event: KeyboardEvent) => {
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
      const handle = (event.target as Element).closest<HTMLElement>('[data-handle]');
      const place = placeOf(event);
      if (!step || !handle || place === undefined) return;
      event.preventDefault();
      if (!event.currentTarget.querySelector(`[data-place="${place + step}"]`)) return;
      onMove(place, place + step);
      // Moving an entry in the page takes the focus from it.
      requestAnimationFrame(() => handle.focus());
    },
  };

  const entryProps = (place: number) => ({
    draggable: true,
    'data-place': place,
    'data-dragged': place === dragged || undefined,
    'data-drop': dropSide(place, dragged, over),
  });
  return { listProps, entryProps };
}

export type DragOrder = ReturnType<typeof useDragOrder>;

/** Where what is dragged would land beside the entry that it is over. */
function dropSide(place: number, dragged: number | undefined, over: number | undefined) {
  if (dragged === undefined || place !== over || place === dragged) return undefined;
  return place > dragged ? 'after' : 'before';
}

/** For the handle's button. Firefox starts no drag at the edge of a real one. */
export const HANDLE_PROPS = { 'data-handle': true, component: 'span' } as const;

/** The list with one entry at another place. */
export function moveEntry<Entry>(list: readonly Entry[], from: number, to: number): Entry[] {
  const others = list.toSpliced(from, 1);
  return others.toSpliced(to, 0, list[from]!);
}
