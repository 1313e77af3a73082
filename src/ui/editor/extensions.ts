import type { AnyExtension } from '@tiptap/core';
import { TableKit } from '@tiptap/extension-table';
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

export function makeExtensions({ charLimit, placeholder, onTooLong }: EditorSettings): AnyExtension[] {
  return [
    StarterKit.configure({
      codeBlock: false,
      // It would add a paragraph to documents that nobody edits.
      trailingNode: false,
      link: { openOnClick: false, autolink: false },
    }),
    TableKit.configure({ table: { resizable: true } }),
    TabKeys,
    ...(charLimit ? [limitCharacters(charLimit, onTooLong)] : []),
    ...(placeholder ? [Placeholder.configure({ placeholder })] : []),
  ];
}
