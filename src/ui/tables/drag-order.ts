import type { Theme } from '@mui/material/styles';
import { type DragEvent, type KeyboardEvent, useState } from 'react';

/** Styles of draggable entries, and of the entry beside which a dragged one would land. */
export const dragStyles = ({ palette }: Theme) => ({
  '&[draggable=true]': { cursor: 'grab', userSelect: 'none' as const, '&:active': { cursor: 'grabbing' } },
  '&[data-dragged]': { opacity: 0.5 },
  '&[data-drop=before]': { boxShadow: `inset 0 2px ${palette.primary.main}` },
  '&[data-drop=after]': { boxShadow: `inset 0 -2px ${palette.primary.main}` },
});

/** Index of the entry at which an event happened. */
function placeOf({ target }: { target: EventTarget }): number | undefined {
  // The target is no element when selected text is dragged.
  const entry = target instanceof Element ? target.closest<HTMLElement>('[data-place]') : null;
  return entry ? Number(entry.dataset.place) : undefined;
}

/**
 * Lets people reorder a list by dragging its entries, or with the arrow keys while an entry's handle has the focus.
 * The list gets `listProps`, each entry `entryProps` and its handle `HANDLE_PROPS`.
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
      // Refuses files and texts from elsewhere: by itself, the browser would open them instead of the page.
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
      // The moved element loses the focus.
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

/** The side of the hovered entry on which the dragged one would land. */
function dropSide(place: number, dragged: number | undefined, over: number | undefined) {
  if (dragged === undefined || place !== over || place === dragged) return undefined;
  return place > dragged ? 'after' : 'before';
}

/** Properties of a handle's button. It is a `span`: Firefox starts no drag at the edge of a real one. */
export const HANDLE_PROPS = { 'data-handle': true, component: 'span' } as const;

/** Returns the list with one entry moved. */
export function moveEntry<Entry>(list: readonly Entry[], from: number, to: number): Entry[] {
  const others = list.toSpliced(from, 1);
  return others.toSpliced(to, 0, list[from]!);
}
