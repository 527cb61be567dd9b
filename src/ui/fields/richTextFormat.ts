/** What the editor knows beyond the usual: the looks of a text, each written as the style of a `span`. */
import { Extension, Mark } from '@tiptap/core';
import { Underline } from '@tiptap/extension-underline';
import { StarterKit } from '@tiptap/starter-kit';

export const looks = ['font-family', 'font-size', 'color', 'background-color'] as const;
export type Look = (typeof looks)[number];

/**
 * One mark for each look, so that one can be taken off a text while the others stay.
 */
const lookMarks = looks.map((look) =>
  Mark.create({
    name: look,
    // Not rendered as an attribute of its own: `renderHTML` below writes the value into the style.
    addAttributes: () => ({ value: { default: null, rendered: false } }),
    parseHTML: () => [{ style: look, getAttrs: (value) => ({ value }) }],
    renderHTML: ({ mark }) => ['span', { style: `${look}: ${mark.attrs['value']}` }, 0],
  }),
);

const Alignment = Extension.create({
  name: 'alignment',
  addGlobalAttributes: () => [
    {
      types: ['paragraph'],
      attributes: {
        alignment: {
          default: null,
          // The style wins over the older attribute: `<p align="center">` is read as `center` and
          // goes back as `text-align: center`. With neither it is null, and no style is written.
          parseHTML: (element) => element.style.textAlign || element.getAttribute('align') || null,
          renderHTML: ({ alignment }) => (alignment ? { style: `text-align: ${alignment}` } : {}),
        },
      },
    },
  ],
});

/**
 * The kit's own underline is off because the extended one below takes its place.
 */
export const extensions = [
  StarterKit.configure({
    blockquote: false,
    code: false,
    codeBlock: false,
    heading: false,
    horizontalRule: false,
    strike: false,
    underline: false,
    trailingNode: false,
    link: { openOnClick: false, protocols: ['mailto', 'tel'], HTMLAttributes: { target: null, rel: null } },
  }),
  // The server keeps no `u`.
  Underline.extend({ renderHTML: () => ['span', { style: 'text-decoration: underline' }, 0] }),
  ...lookMarks,
  Alignment,
];
