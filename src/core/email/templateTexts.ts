// The texts of a mail's template that may hold markup.
import type { EmailBlock, EmailTemplate } from '../records/messages'

const ofBlock: (keyof EmailBlock)[] = ['content', 'title', 'desc', 'text']
const ofTemplate: (keyof EmailTemplate)[] = [
  'preheader',
  'brandName',
  'brandTagline',
  'mainHeadline',
  'footerCompany',
  'footerText',
]

export function changeTexts(template: EmailTemplate, change: (html: string) => string): EmailTemplate {
  function changed<T extends object>(record: T, fields: readonly (keyof T)[]): T {
    const texts = fields.filter((name) => record[name])
    return { ...record, ...Object.fromEntries(texts.map((name) => [name, change(String(record[name]))])) }
  }
  return {
    ...changed(template, ofTemplate),
    blocks: template.blocks?.map((block) => changed(block, ofBlock)),
    footerLinks: template.footerLinks?.map((link) => changed(link, ['label'])),
  }
}

const elements =
  'a|abbr|address|article|aside|b|big|blockquote|body|br|button|caption|center|cite|code|col|colgroup|dd|del|' +
  'div|dl|dt|em|figcaption|figure|font|footer|form|h[1-6]|head|header|hr|html|i|iframe|img|input|ins|li|link|' +
  'main|mark|meta|nav|o:p|ol|p|picture|pre|q|s|script|section|small|source|span|strike|strong|style|sub|sup|' +
  'table|tbody|td|tfoot|th|thead|title|tr|tt|u|ul|wbr'
const noMarkup = new RegExp(`<(?!!|/?(?:${elements})[\\s/>])`, 'gi')

/**
 * What else stands in angle brackets would be gone: "Ewa Lis <ewa@biuro.pl>", as mail programs write it, or "<kwota>". An
 * address with "&section=" would be read as "§ion=".
 */
export function htmlOfText(text: string): string {
  return text
    .replace(/&(?!#?\w+;)/g, '&amp;')
    .replace(noMarkup, '&lt;')
    .replace(/\r?\n/g, '<br />')
}
