import DOMPurify from 'dompurify';

/** Leaves out all that could run, or lead elsewhere than a link on a web page may. */
const allowedAddresses = /^(?:https?|mailto|tel):|^data:image\/|^cid:/i;

/** HTML of others, whole with its styles, for a frame of its own. */
export function cleanPage(html: string): string {
  return DOMPurify.sanitize(html, { WHOLE_DOCUMENT: true, ALLOWED_URI_REGEXP: allowedAddresses });
}

/** HTML of others reduced to what the editor can show and write. */
export function cleanText(html: string): string {
  return DOMPurify.sanitize(html, {
    ALLOWED_TAGS: ['a', 'b', 'br', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul'],
    ALLOWED_ATTR: ['href', 'align', 'style'],
    ALLOWED_URI_REGEXP: allowedAddresses,
  });
}
