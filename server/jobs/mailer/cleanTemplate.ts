import sanitizeHtml from 'sanitize-html'
import { changeTexts } from '@/core/email/templateTexts'
import type { EmailTemplate } from '@/core/records/messages'

const measure = /^\d+(\.\d+)?(px|em|%|pt)?$/
const color = /^(#[\da-f]{3,8}|[a-z]+|rgba?\([\d\s.,%]+\))$/i

const formatting: sanitizeHtml.IOptions = {
  allowedTags: [...sanitizeHtml.defaults.allowedTags, 'font'],
  allowedAttributes: { a: ['href', 'target', 'title'], font: ['color', 'size', 'face'], '*': ['style', 'align'] },
  allowedStyles: {
    '*': {
      color: [color],
      'background-color': [color],
      'font-size': [measure],
      'font-weight': [/^(\d+|bold|normal)$/],
      'font-style': [/^(italic|normal)$/],
      'text-decoration': [/^(underline|line-through|none)$/],
      'text-align': [/^(left|center|right|justify)$/],
    },
  },
  allowedSchemes: ['http', 'https', 'mailto', 'tel'],
  allowProtocolRelative: false,
  nestingLimit: 30,
}

/**
 * The template without anything that runs or disguises itself. Its texts are cleaned before they are laid out, since the
 * layout itself needs what a sanitiser takes away, and after `fillIn`: a name could hold the address of a link.
 */
export function cleanTemplate(template: EmailTemplate, fillIn: (html: string) => string): EmailTemplate {
  return changeTexts(template, (html) => sanitizeHtml(fillIn(html), formatting))
}
