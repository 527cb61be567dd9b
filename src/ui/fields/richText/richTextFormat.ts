/** What a text may hold. The editor drops all that is not named here, at the first key. */
import { Extension, Mark, Node, PasteRule, type Attribute, type NodeConfig } from '@tiptap/core';
import { Link } from '@tiptap/extension-link';
import { Underline } from '@tiptap/extension-underline';
import { Plugin } from '@tiptap/pm/state';
import { StarterKit } from '@tiptap/starter-kit';
import { find } from 'linkifyjs';
import { byVersion } from '../../../core/versions';

export const rules = byVersion({
  '6.0': { isSimple: false },
  // Paragraphs, lists, links and the looks of letters only.
  '6.7': { isSimple: true },
});

const looks = ['font-family', 'font-size', 'color', 'background-color'] as const;
export type Look = (typeof looks)[number];

/** Older mails say `<font face color>`. */
const fontAttributes: Partial<Record<Look, string>> = { 'font-family': 'face', color: 'color' };

/** The looks of a text, each written as the style of a `span`. */
const lookMarks = looks.map((look) => {
  const readInline = (element: HTMLElement) => {
    const value = element.style.getPropertyValue(look) || element.getAttribute(fontAttributes[look] ?? look);
    return value ? { value } : false;
  };
  return Mark.create({
    name: look,
    addAttributes: () => ({ value: { default: null, rendered: false } }),
    parseHTML: () => [
      { tag: 'span, font, a, b, strong, i, em, u', consuming: false, priority: 60, getAttrs: readInline },
      // The ground of a cell or paragraph stays its own; the other looks pass to its letters.
      ...(look === 'background-color' ? [] : [{ style: look, getAttrs: (value: string) => ({ value }) }]),
    ],
    renderHTML: ({ mark }) => ['span', { style: `${look}: ${mark.attrs['value']}` }, 0],
  });
});

/** These styles move from a block to its letters. If they stayed on the block too, the tools could not remove them. */
const letterStyles = ['font-family', 'font-size', 'color', 'font-weight', 'font-style', 'text-decoration'];

function styleWithout(names: string[]): Partial<Attribute> {
  return {
    parseHTML: (element) => {
      const { style } = element.cloneNode() as HTMLElement;
      for (const name of names) style.removeProperty(name);
      return style.cssText || null;
    },
  };
}

const alignment: Partial<Attribute> = {
  parseHTML: (element) => element.style.textAlign || element.getAttribute('align') || null,
  renderHTML: ({ alignment }) => (alignment ? { style: `text-align: ${alignment}` } : {}),
};

const BlockStyles = Extension.create({
  name: 'blockStyles',
  addGlobalAttributes: () => [
    {
      types: ['paragraph', 'heading'],
      attributes: { style: styleWithout([...letterStyles, 'text-align']), alignment },
    },
    { types: ['bulletList', 'listItem', 'blockquote'], attributes: { style: styleWithout(letterStyles) } },
  ],
});

/** An element that no tool makes, but that comes with a mail or is pasted, and goes back with these attributes. */
function keptElement(tag: string, attributes: string[], config: Partial<NodeConfig>) {
  return Node.create({
    name: tag,
    addAttributes: () => ({
      ...Object.fromEntries(attributes.map((name) => [name, {}])),
      style: styleWithout(letterStyles),
    }),
    parseHTML: () => [{ tag }],
    renderHTML: ({ HTMLAttributes }) => (config.content ? [tag, HTMLAttributes, 0] : [tag, HTMLAttributes]),
    ...config,
  });
}

const box = ['width', 'height', 'align', 'valign', 'bgcolor'];
const cell = { content: 'block+', isolating: true };

const richContent = [
  keptElement('table', [...box, 'border', 'cellpadding', 'cellspacing'], {
    group: 'block',
    content: 'caption? tr+',
    isolating: true,
    allowGapCursor: false,
  }),
  keptElement('caption', ['align'], cell),
  keptElement('tr', box, { content: '(td | th)*', allowGapCursor: false }),
  keptElement('td', [...box, 'colspan', 'rowspan'], cell),
  keptElement('th', [...box, 'colspan', 'rowspan'], cell),
  keptElement('img', ['src', 'alt', 'title', 'width', 'height', 'align'], {
    group: 'inline',
    inline: true,
    draggable: true,
  }),
  ...['sub', 'sup'].map((tag) =>
    Mark.create({ name: tag, parseHTML: () => [{ tag }], renderHTML: () => [tag, 0] }),
  ),
];

/** Only formatted text brings links of its own: plain text takes on the one that it is pasted into. */
const isFormatted = (data: DataTransfer | null | undefined) => Boolean(data?.getData('text/html'));

/** Each link leads where it did before it was loaded, pasted or dropped, whatever its text looks like. */
const TextLink = Link.extend({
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

export const extensions = [
  StarterKit.configure({
    ...(rules.isSimple && {
      blockquote: false,
      code: false,
      codeBlock: false,
      heading: false,
      horizontalRule: false,
      strike: false,
    }),
    underline: false,
    trailingNode: false,
    link: false,
  }),
  TextLink,
  // The server removes `u` elements, so underlining is written as a style.
  Underline.extend({ renderHTML: () => ['span', { style: 'text-decoration: underline' }, 0] }),
  ...lookMarks,
  BlockStyles,
  ...(rules.isSimple ? [] : richContent),
];
