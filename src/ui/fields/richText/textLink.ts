/** The links of a text. Each leads where it did before it was loaded, pasted or dropped, whatever its text looks like. */
import { PasteRule } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import { Plugin } from '@tiptap/pm/state';
import { find } from 'linkifyjs';

/** Only formatted text brings links of its own: plain text takes on the one that it is pasted into. */
const isFormatted = (data: DataTransfer | null | undefined) => Boolean(data?.getData('text/html'));

export const TextLink = Link.extend({
  // The extension would drop the links that it doesn't know, such as those to files, which `cleanText` has let through.
  parseHTML: () => [{ tag: 'a[href]' }],
  renderHTML: ({ HTMLAttributes }) => ['a', HTMLAttributes, 0],

  /** Pasted addresses become links, but only where none has come with them. */
  addPasteRules() {
    const rules = this.parent?.() ?? [];
    return rules.map((rule) => {
      const handler: PasteRule['handler'] = (paste) => {
        const { state, range, pasteEvent, dropEvent } = paste;
        const isOwn = isFormatted(pasteEvent?.clipboardData) || isFormatted(dropEvent?.dataTransfer);
        if (!isOwn || !state.doc.rangeHasMark(range.from, range.to, this.type)) return rule.handler(paste);
      };
      return new PasteRule({ find: rule.find, handler });
    });
  },

  /** An address pasted over selected words becomes their link. The extension would read it from the text alone. */
  addProseMirrorPlugins() {
    const { editor, type } = this;
    const pasteOver = new Plugin({
      props: {
        handlePaste({ state }, { clipboardData }, { content }) {
          const text = content.textBetween(0, content.size);
          const isAddress = find(text).some(({ value }) => value === text);
          if (state.selection.empty || !isAddress || !isFormatted(clipboardData)) return false;
          let href: string | undefined;
          content.descendants(({ marks }) => void (href ??= type.isInSet(marks)?.attrs['href']));
          return href !== undefined && editor.commands.setMark(type, { href });
        },
      },
    });
    return [pasteOver, ...(this.parent?.() ?? [])];
  },
}).configure({
  openOnClick: false,
  protocols: ['mailto', 'tel'],
  HTMLAttributes: { target: null, rel: null },
});
