import type { AnyExtension, Node as NodeExtension } from '@tiptap/core';
import { TableCell, TableHeader, TableKit } from '@tiptap/extension-table';
import { CharacterCount, Placeholder } from '@tiptap/extensions';
import type { Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { StarterKit } from '@tiptap/starter-kit';
import { TabKeys } from './tab-keys.ts';

interface EditorSettings {
  charLimit?: number;
  placeholder?: string;
  /** Called when a pasted or dropped text is refused, since it goes beyond the limit. */
  onTooLong?: () => void;
}

/** Mark of a transaction that brings a text from the editor's owner. */
export const GIVEN = 'given';

/**
 * Prevents typing and pasting beyond the limit. A given text that is longer already stays whole, and a removed part
 * of it can be restored by undo or pasting.
 */
const limitCharacters = (limit: number, onTooLong?: () => void) =>
  CharacterCount.extend({
    addProseMirrorPlugins() {
      const lengthOf = (node: Node) => this.storage.characters({ node });
      return (this.parent?.() ?? []).map(
        ({ spec }) =>
          new Plugin<number>({
            ...spec,
            state: {
              init: (_, { doc }) => lengthOf(doc),
              apply: (transaction, givenLength) =>
                transaction.getMeta(GIVEN) ? Math.max(givenLength, lengthOf(transaction.doc)) : givenLength,
            },
            filterTransaction(transaction, state) {
              const length = lengthOf(transaction.doc);
              if (transaction.getMeta(GIVEN) || length <= (this.getState(state) ?? 0)) return true;
              // The package would cut a pasted paragraph without a word, and drop several ones.
              const isBrought = ['paste', 'drop'].includes(transaction.getMeta('uiEvent'));
              if (isBrought && length > Math.max(limit, lengthOf(state.doc))) {
                onTooLong?.();
                return false;
              }
              return spec.filterTransaction?.call(this, transaction, state) !== false;
            },
          }),
      );
    },
  }).configure({ limit, autoTrim: false });

function widthOfColumn(cell: HTMLTableCellElement): number[] | null {
  const columns = [...(cell.closest('table')?.children ?? [])].find(
    ({ localName }) => localName === 'colgroup',
  );
  const width = Number.parseInt(columns?.children[cell.cellIndex]?.getAttribute('width') ?? '', 10);
  return width > 0 ? [width] : null;
}

/** Has cells read their column's width. By itself, the package searches the whole table for each, which takes seconds in a long one. */
const readWidths = <Options>(cells: NodeExtension<Options>) =>
  cells.extend({
    addAttributes() {
      const { colwidth, ...others } = this.parent?.() ?? {};
      const parseHTML = (cell: HTMLTableCellElement) =>
        cell.hasAttribute('colwidth') ? colwidth?.parseHTML?.(cell) : widthOfColumn(cell);
      return { ...others, colwidth: { ...colwidth, parseHTML } };
    },
  });

export function makeExtensions({ charLimit, placeholder, onTooLong }: EditorSettings): AnyExtension[] {
  return [
    StarterKit.configure({
      codeBlock: false,
      // It would add a paragraph to documents that nobody edits.
      trailingNode: false,
      link: { openOnClick: false, autolink: false },
    }),
    TableKit.configure({ table: { resizable: true }, tableCell: false, tableHeader: false }),
    readWidths(TableCell),
    readWidths(TableHeader),
    TabKeys,
    ...(charLimit ? [limitCharacters(charLimit, onTooLong)] : []),
    ...(placeholder ? [Placeholder.configure({ placeholder })] : []),
  ];
}
