import { useState } from 'react';
import { moveEntry } from '../../ui/tables/drag-order.ts';
import type { MeetingType } from '../meeting-types.ts';
import { reorderAmong } from '../type-rules.ts';

const idsOf = (types: MeetingType[]) => types.map(({ $id }) => $id);

function inOrder(types: MeetingType[], order: string[]): MeetingType[] {
  const byId = new Map(types.map((type) => [type.$id, type]));
  return reorderAmong(idsOf(types), order).map((id) => byId.get(id)!);
}

/**
 * The ticked types and the dragged order while a section is managed. `sorted` are all its types, `found`
 * those that match the search, both in sorted order.
 */
export function useTypeManagement(sorted: MeetingType[], found: MeetingType[]) {
  const [isManaged, setIsManaged] = useState(false);
  const [ticked, setTicked] = useState<string[]>([]);
  /** Ids of the types that were visible during a drag, in their new order. */
  const [order, setOrder] = useState<string[]>();

  const types = order ? inOrder(found, order) : found;
  const move = (from: number, to: number) =>
    setOrder((before = []) => {
      const moved = moveEntry(idsOf(types), from, to);
      const whole = reorderAmong(reorderAmong(idsOf(sorted), before), moved);
      return whole.filter((id) => before.includes(id) || moved.includes(id));
    });
  const toggle = (id: string) =>
    setTicked((before) => (before.includes(id) ? before.filter((other) => other !== id) : [...before, id]));
  return {
    types,
    isManaged,
    /** Ids of the ticked types, in the order in which they were ticked. */
    selectedIds: ticked.filter((id) => sorted.some(({ $id }) => $id === id)),
    order,
    move,
    toggle,
    begin: () => setIsManaged(true),
    /** Ends the managing. A dragged order stays until it is saved or dropped. */
    end: ({ keepsTicks = false } = {}) => {
      setIsManaged(false);
      if (!keepsTicks) setTicked([]);
    },
    dropOrder: () => setOrder(undefined),
  };
}

export type TypeManagement = ReturnType<typeof useTypeManagement>;
