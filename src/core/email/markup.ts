// Mail programs drop style sheets and know little of layout, so a mail is made of tables with inline styles.
import type { EmailAlign } from '../records/messages'
import type { EmailTheme } from './emailStyles'

/** The entry that a stored template names, if the table has it. */
export function entryOf<Entry>(table: Record<string, Entry>, key: string | undefined): Entry | undefined {
  return key !== undefined && Object.hasOwn(table, key) ? table[key] : undefined
}

export function layoutTable(rows: string, attributes = 'width="100%"'): string {
  return `<table role="presentation" cellpadding="0" cellspacing="0" border="0" ${attributes}>${rows}</table>`
}

export function textStyle(theme: EmailTheme, color: string, size: number, lineHeight?: number): string {
  return `font-family:${theme.font};font-size:${size}px;${lineHeight ? `line-height:${lineHeight}px;` : ''}color:${color};`
}

/** A row that shows nothing but its style: a gap or a line. */
export function blankRow(style: string): string {
  return `<tr><td style="${style}font-size:1px;line-height:1px;">&nbsp;</td></tr>`
}

/** What moves a picture or a table to its side. */
export const alignMargins: Record<EmailAlign, string> = {
  left: 'margin:0;',
  center: 'margin:0 auto;',
  right: 'margin:0 0 0 auto;',
}
