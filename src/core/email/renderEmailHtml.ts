// The one renderer of mails: the studio's preview and the mailer show the same thing.
import { escapeAttr, escapeHtml } from '../texts/escapeHtml'
import { randomBase36 } from '../database/ids'
import { completeLink, presentAddress, safeHref } from '../texts/links'
import { measure } from '../amounts/readAmounts'
import type { EmailAccent, EmailBlock, EmailBlockType, EmailFooterLink, EmailTemplate } from '../records/messages'
import { publicUrl } from '../settings'
import { currentLanguage } from '../texts/text'
import {
  emailAccentColors,
  emailFontStacks,
  emailRow,
  emailStylePalettes,
  type EmailTheme,
  sideAlign,
} from './emailStyles'
import { alignMargins, blankRow, entryOf, layoutTable, textStyle } from './markup'
import { renderEmailBlock } from './renderEmailBlock'
import { changeTexts, htmlOfText } from './templateTexts'

export { renderEmailBlock }

/** The same in every mail, whatever the language of the agent's screen. */
const unsubscribeLabel = 'Wypisz się z listy'

/** Stands where the mailer puts the recipient's first name. */
export function firstNamePlaceholder(): string {
  return currentLanguage() === 'pl' ? '{{imie}}' : '{{name}}'
}

export function emptyBlock(type: EmailBlockType, id = `block-${Date.now()}-${randomBase36(5)}`): EmailBlock {
  return {
    id,
    type,
    content: '',
    url: '',
    title: '',
    desc: '',
    text: '',
    align: 'left',
    layout: 'full',
    textSize: 'normal',
    textWeight: 'normal',
    imageWidth: 100,
  }
}

/** The template on the studio's screen as it is previewed and queued. */
export function prepareTemplate(template: EmailTemplate, accentColor: EmailAccent = 'default'): EmailTemplate {
  const typed = changeTexts(template, htmlOfText)
  const blocks = (typed.blocks ?? []).map((block) => ({
    ...block,
    ...(block.type === 'button' && { url: completeLink(block.url) }),
  }))
  return { ...typed, accentColor, blocks }
}

export function resolveEmailTheme(template: EmailTemplate): EmailTheme {
  const { secondColor = '' } = template
  const palette = entryOf(emailStylePalettes, template.style) ?? emailStylePalettes.editorial
  const accent = entryOf(emailAccentColors, template.accentColor)
  const second = /^#[\da-f]{3,8}$/i.test(secondColor) ? secondColor : entryOf(emailAccentColors, secondColor)?.hex
  return {
    ...palette,
    accent: accent?.hex ?? palette.accent,
    accentText: accent?.text ?? palette.accentText,
    second: second ?? palette.second,
    font: entryOf(emailFontStacks, template.fontFamily) ?? emailFontStacks.sans,
    width: measure(template.width, 640, 480, 700),
  }
}

function head({ subject }: EmailTemplate, theme: EmailTheme): string {
  return `<head>
<meta charset="utf-8" />
<meta name="viewport" content="width=device-width, initial-scale=1.0" />
<meta http-equiv="X-UA-Compatible" content="IE=edge" />
<meta name="color-scheme" content="light dark" />
<meta name="supported-color-schemes" content="light dark" />
<title>${escapeHtml(subject)}</title>
<!--[if mso]><style>table{border-collapse:collapse;}td{mso-line-height-rule:exactly;}</style><![endif]-->
<style>
@media screen and (max-width:${theme.width + 20}px){
.container{width:100% !important;}
.stack{display:block !important;width:100% !important;padding-left:0 !important;padding-right:0 !important;}
.px{padding-left:22px !important;padding-right:22px !important;}
.h-hero{font-size:27px !important;line-height:34px !important;}
.h-sec{font-size:21px !important;line-height:28px !important;}
}
</style>
</head>`
}

function logo({ logoUrl, logoWidth, logoAlign, brandName }: EmailTemplate): string {
  const style = `display:block;border:0;${alignMargins[sideAlign(logoAlign)]}`
  return `<img src="${escapeAttr(presentAddress(logoUrl))}" alt="${escapeAttr(brandName)}" width="${measure(logoWidth, 120, 1, 260)}" style="${style}" />`
}

function brand({ brandName = '', brandTagline }: EmailTemplate, theme: EmailTheme): string {
  const nameStyle = `${textStyle(theme, theme.accent, 13)}letter-spacing:2px;text-transform:uppercase;padding-bottom:5px;`
  const taglineStyle = `${textStyle(theme, theme.muted, 12)}letter-spacing:1px;`
  return `<div style="${nameStyle}">${brandName}</div>${brandTagline ? `<div style="${taglineStyle}">${brandTagline}</div>` : ''}`
}

function headerRow(template: EmailTemplate, theme: EmailTheme): string {
  if (!template.brandName && !template.logoUrl && !template.brandTagline) return ''
  const side = sideAlign(template.logoAlign)
  const style = `padding:32px 40px 18px 40px;text-align:${side};border-top:4px solid ${theme.ink};border-bottom:1px solid ${theme.ink};`
  const content = template.logoUrl ? logo(template) : brand(template, theme)
  return `<tr><td class="px" align="${side}" style="${style}">${content}</td></tr>`
}

function headlineRow({ mainHeadline, headlineAlign }: EmailTemplate, theme: EmailTheme): string {
  if (!mainHeadline) return blankRow('height:34px;')
  const style = `${textStyle(theme, theme.ink, 34, 42)}text-align:${sideAlign(headlineAlign)};`
  return emailRow(`<div class="h-hero" style="${style}">${mainHeadline}</div>`, '40px 40px 18px 40px', headlineAlign)
}

/** A mail has exactly one way to unsubscribe: the renderer's own, which is known to work. */
function isShownInFooter(link: EmailFooterLink | null): boolean {
  return (
    !!link?.label &&
    !/unsubscribe|wypisz|rezygn/i.test(link.url ?? '') &&
    !/unsubscribe|wypisz|rezygn|abmelden|desuscribir/i.test(link.label)
  )
}

function footerLink({ label, url }: EmailFooterLink, theme: EmailTheme): string {
  return url
    ? `<a href="${safeHref(url)}" style="color:${theme.accent};text-decoration:underline;">${label}</a>`
    : `<span style="color:${theme.muted};">${label}</span>`
}

function footerRow(template: EmailTemplate, theme: EmailTheme, unsubscribeUrl: string): string {
  const links = (template.footerLinks ?? []).filter(isShownInFooter).map((link) => footerLink(link, theme))
  const lines = [
    template.footerCompany && `<strong style="color:${theme.body};">${template.footerCompany}</strong>`,
    template.footerText,
    links.join(' &nbsp;·&nbsp; '),
    `<a href="${escapeAttr(unsubscribeUrl)}" style="color:${theme.muted};text-decoration:underline;">${unsubscribeLabel}</a>`,
  ]
  const content = `<div style="${textStyle(theme, theme.muted, 12, 20)}">${lines.filter(Boolean).join('<br />')}</div>`
  return `<tr><td class="px" style="padding:22px 40px 34px 40px;border-top:1px solid ${theme.ink};">${content}</td></tr>`
}

/** Centres the mail's column on the page. */
function column(rows: string, { width, pageBg, cardBg }: EmailTheme): string {
  const container = layoutTable(
    rows,
    `class="container" width="${width}" style="width:${width}px;max-width:${width}px;background:${cardBg};"`,
  )
  const page = layoutTable(
    `<tr><td align="center" style="padding:30px 14px;">${container}</td></tr>`,
    `width="100%" style="background:${pageBg};"`,
  )
  return `<center style="width:100%;background:${pageBg};">${page}</center>`
}

export function renderEmailHtml(
  template: EmailTemplate,
  { toEmail = '', unsubscribeUrl }: { toEmail?: string; unsubscribeUrl?: string } = {},
): string {
  const theme = resolveEmailTheme(template)
  const rows = [
    headerRow(template, theme),
    headlineRow(template, theme),
    ...(template.blocks ?? []).map((block) => renderEmailBlock(block, theme)),
    footerRow(template, theme, unsubscribeUrl || `${publicUrl}/unsubscribe?email=${encodeURIComponent(toEmail)}`),
  ]
  return `<!DOCTYPE html>
<html lang="pl" xmlns:v="urn:schemas-microsoft-com:vml" xmlns:o="urn:schemas-microsoft-com:office:office">
${head(template, theme)}
<body style="margin:0;padding:0;background:${theme.pageBg};-webkit-text-size-adjust:100%;-ms-text-size-adjust:100%;">
<div style="display:none;max-height:0;overflow:hidden;mso-hide:all;font-size:1px;line-height:1px;color:${theme.pageBg};">${template.preheader ?? ''}</div>
${column(rows.join(''), theme)}
</body>
</html>`
}
