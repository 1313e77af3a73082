import type { AnyExtension } from '@tiptap/core';
import { TableKit } from '@tiptap/extension-table';
import { CharacterCount, Placeholder } from '@tiptap/extensions';
import type { Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { StarterKit } from '@tiptap/starter-kit';

interface EditorSettings {
  charLimit?: number;
  placeholder?: string;
}

/**
 * Prevents typing and pasting beyond the limit. A given text that is longer already stays whole, and a removed part
 * of it can be restored by undo or pasting.
 */
const CharacterLimit = CharacterCount.extend({
  addProseMirrorPlugins() {
    const lengthOf = (node: Node) => this.storage.characters({ node });
    return (this.parent?.() ?? []).map(
      ({ spec }) =>
        new Plugin<number>({
          ...spec,
          state: { init: (_, { doc }) => lengthOf(doc), apply: (_, givenLength) => givenLength },
          filterTransaction(transaction, state) {
            if (lengthOf(transaction.doc) <= (this.getState(state) ?? 0)) return true;
            return spec.filterTransaction?.call(this, transaction, state) !== false;
          },
        }),
    );
  },
});

export function makeExtensions({ charLimit, placeholder }: EditorSettings): AnyExtension[] {
  return [
    StarterKit.configure({
      codeBlock: false,
      // It would add a paragraph to documents that nobody edits.
      trailingNode: false,
      link: { openOnClick: false, autolink: false },
    }),
    TableKit.configure({ table: { resizable: true } }),
    ...(charLimit ? [CharacterLimit.configure({ limit: charLimit, autoTrim: false })] : []),
    ...(placeholder ? [Placeholder.configure({ placeholder })] : []),
  ];
}
