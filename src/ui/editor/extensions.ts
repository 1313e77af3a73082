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
 * Holds back typing and pasting beyond the limit. A text that the owner gave in greater length stays whole,
 * and what was taken out of it can come back, by undo or by pasting.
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
      // It would change a document that is only looked at.
      trailingNode: false,
      link: { openOnClick: false, autolink: false },
    }),
    TableKit.configure({ table: { resizable: true } }),
    ...(charLimit ? [CharacterLimit.configure({ limit: charLimit, autoTrim: false })] : []),
    ...(placeholder ? [Placeholder.configure({ placeholder })] : []),
  ];
}
