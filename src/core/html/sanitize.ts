import DOMPurify, { type Config } from 'dompurify';
import { escapeHtml } from './escape.ts';

/** Removed with everything inside them: they run, load, submit or restyle the page around them. */
const FORBIDDEN_ELEMENTS = [
  ...['script', 'iframe', 'object', 'embed', 'link', 'meta', 'base', 'form', 'input', 'button', 'textarea', 'select'],
  ...['style', 'template', 'foreignobject', 'animate', 'animatecolor', 'animatemotion', 'animatetransform', 'set'],
];

const RULES: Config = {
  USE_PROFILES: { html: true, svg: true },
  FORBID_TAGS: FORBIDDEN_ELEMENTS,
  FORBID_CONTENTS: FORBIDDEN_ELEMENTS,
  FORBID_ATTR: ['srcdoc', 'xlink:href', 'action', 'formaction'],
  ADD_URI_SAFE_ATTR: ['data-value', 'data-type', 'data-col'],
  ALLOWED_URI_REGEXP: /^(?:(?:https?|mailto|tel|blob):|data:image\/|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
};

const ADDRESS_ATTRIBUTES = ['src', 'href'];
const FOREIGN_DATA = /^\s*data:(?!image\/)/i;

/**
 * HTML of models, files and other members, safe to put into the page. Inline styles, tables, drawings and the
 * data attributes that reports carry stay.
 */
export function sanitizeHtml(html: string | null | undefined): string {
  if (!html) return '';
  if (!DOMPurify.isSupported) return escapeHtml(html);
  const body = DOMPurify.sanitize(html, { ...RULES, RETURN_DOM: true }) as HTMLElement;
  // Pictures may carry data of any kind past the rules above; only pictures are wanted.
  for (const name of ADDRESS_ATTRIBUTES) {
    for (const element of body.querySelectorAll(`[${name}]`)) {
      if (FOREIGN_DATA.test(element.getAttribute(name) ?? '')) element.removeAttribute(name);
    }
  }
  // A link of somebody else's page must not take the application away.
  for (const link of body.querySelectorAll('a[href]:not([href^="#"]), area')) {
    link.setAttribute('target', '_blank');
    link.setAttribute('rel', 'noopener noreferrer');
  }
  return body.innerHTML;
}
