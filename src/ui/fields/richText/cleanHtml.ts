import DOMPurify from 'dompurify';

/** Whether a press follows a link, where a text is read as in the editor. */
export const isFollowed = (address: string) => /^(?:https?|mailto|tel):/i.test(address);

/** Browsers skip blanks and control signs in front of a scheme, and some of them inside. */
export const canRun = (address: string) =>
  /^(?:javascript|vbscript|data):/i.test(address.replace(/[\s\p{Cc}]/gu, ''));

/** Leaves the links to the hook below, which then keeps all that cannot run. */
const anyLink = { ADD_URI_SAFE_ATTR: ['href'] };

// A hook, because DOMPurify would apply `ALLOWED_URI_REGEXP` to other attributes too, such as a cell's `colspan`.
DOMPurify.addHook('uponSanitizeAttribute', (_element, attribute, { ADD_URI_SAFE_ATTR }) => {
  const { attrName, attrValue } = attribute;
  const isLink = attrName === 'href' || attrName === 'xlink:href';
  const isKept = ADD_URI_SAFE_ATTR ? !canRun(attrValue) : isFollowed(attrValue);
  if (isLink && !isKept) attribute.keepAttr = false;
});

/** HTML of others, whole with its styles, for a frame of its own. */
export function cleanPage(html: string): string {
  return DOMPurify.sanitize(html, { WHOLE_DOCUMENT: true });
}

const simpleText = {
  ALLOWED_TAGS: ['a', 'b', 'br', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul'],
  ALLOWED_ATTR: ['href', 'align', 'style'],
};

const headings = 'h1, h2, h3, h4, h5, h6';
/** Blocks that no editor of ours knows. */
const otherBlocks =
  'address, article, aside, center, dd, dl, dt, figcaption, figure, footer, header, section';
/** Blocks that a simple text does without. */
const richBlocks = `${headings}, blockquote, pre, hr, table, caption, thead, tbody, tfoot, tr`;

/**
 * HTML of others, made safe for the editor. A simple text has no tables, pictures or headings. With `keepsLinks` all
 * links stay that cannot run: whoever shows them asks `isFollowed` at a press.
 */
export function cleanText(html: string, isSimple: boolean, keepsLinks = false): string {
  const links = keepsLinks ? anyLink : {};
  const body = DOMPurify.sanitize(html, {
    ...links,
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style'],
    RETURN_DOM: true,
  }) as HTMLElement;
  const all = (selector: string) => body.querySelectorAll(selector);

  // Simply removing the tags would run the texts of cells and blocks together, as in "Truss12340".
  if (isSimple) {
    for (const cell of all('td, th')) cell.replaceWith(...cell.childNodes, ' ');
    for (const block of all(richBlocks)) rename(block, 'div');
  }
  for (const block of all(otherBlocks)) rename(block, 'div');
  // Mails write their lines as `div`; as paragraphs they keep their alignment.
  for (const line of all('div')) {
    if (!line.querySelector(`div, p, ul, ol, ${richBlocks}`)) rename(line, 'p');
  }
  const allowed = isSimple ? simpleText : { USE_PROFILES: { html: true } };
  return DOMPurify.sanitize(body.innerHTML, { ...links, ...allowed });
}

function rename(element: Element, tag: string): void {
  const renamed = element.ownerDocument.createElement(tag);
  for (const { name, value } of element.attributes) {
    if (name === 'align' || name === 'style') renamed.setAttribute(name, value);
  }
  renamed.append(...element.childNodes);
  element.replaceWith(renamed);
}
