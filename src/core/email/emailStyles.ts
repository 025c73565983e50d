// The looks that a mail can have. A change here changes every mail sent afterwards.
import type {
  CampaignScenario,
  EmailAccent,
  EmailAlign,
  EmailBlockType,
  EmailFont,
  EmailStyle,
} from '../records/messages'

/**
 * `accentText` is read against `accent`, so the two change together: white goes with the blues of
 * the bright styles, near-black with the pale blue of `dark`.
 */
export interface EmailPalette {
  pageBg: string
  cardBg: string
  ink: string
  body: string
  muted: string
  rule: string
  softBg: string
  accent: string
  accentText: string
  second: string
}

/**
 * `font` is put as it stands into the inline styles that `textStyle` builds, so it has to be a
 * complete CSS font list.
 */
export interface EmailTheme extends EmailPalette {
  font: string
  width: number
}

/**
 * The `Record` type makes the compiler ask for a full palette when a style is added. `editorial`
 * and `light` share five of their ten colours and differ in the page, the body text, the lines,
 * the soft background and the accent; `dark` turns the contrast round, with pale text on deep
 * blue. The secretariat's plain mails use `light`, so a change to it shows in them too.
 */
export const emailStylePalettes: Record<EmailStyle, EmailPalette> = {
  editorial: {
    pageBg: '#e9eef3',
    cardBg: '#ffffff',
    ink: '#0f172a',
    body: '#334155',
    muted: '#64748b',
    rule: '#dce3ea',
    softBg: '#f6f9fb',
    accent: '#0284c7',
    accentText: '#ffffff',
    second: '#4f46e5',
  },
  light: {
    pageBg: '#f1f5f9',
    cardBg: '#ffffff',
    ink: '#0f172a',
    body: '#475569',
    muted: '#64748b',
    rule: '#e2e8f0',
    softBg: '#f8fafc',
    accent: '#0ea5e9',
    accentText: '#ffffff',
    second: '#4f46e5',
  },
  dark: {
    pageBg: '#0b1220',
    cardBg: '#111c2e',
    ink: '#f1f5f9',
    body: '#cbd5e1',
    muted: '#94a3b8',
    rule: '#24344b',
    softBg: '#16243a',
    accent: '#38bdf8',
    accentText: '#04121f',
    second: '#818cf8',
  },
}

/** "default" leaves the palette's own accent. */
export const emailAccentColors = {
  default: null,
  blue: { hex: '#2563eb', text: '#ffffff' },
  green: { hex: '#16a34a', text: '#ffffff' },
  orange: { hex: '#ea580c', text: '#ffffff' },
  gold: { hex: '#ca8a04', text: '#1e1b0a' },
  purple: { hex: '#7c3aed', text: '#ffffff' },
  teal: { hex: '#0088b0', text: '#ffffff' },
  magenta: { hex: '#d6006c', text: '#ffffff' },
} satisfies Record<EmailAccent, { hex: string; text: string } | null>

/** The swatches of the studio's picker. */
export const accentColorChoices: readonly { key: EmailAccent; hex: string; text: string; labelKey: string }[] = [
  { key: 'default', hex: '#38bdf8', text: '#020617', labelKey: 'emailStudio.accentColorNames.default' },
  { key: 'blue', ...emailAccentColors.blue, labelKey: 'emailStudio.accentColorNames.blue' },
  { key: 'green', ...emailAccentColors.green, labelKey: 'emailStudio.accentColorNames.green' },
  { key: 'orange', ...emailAccentColors.orange, labelKey: 'emailStudio.accentColorNames.orange' },
  { key: 'gold', ...emailAccentColors.gold, labelKey: 'emailStudio.accentColorNames.gold' },
  { key: 'purple', ...emailAccentColors.purple, labelKey: 'emailStudio.accentColorNames.purple' },
]

/**
 * A mail program takes the first font that it has, and the generic family at the end catches the
 * rest. Names with spaces are in single quotes, because a double quote would end the style
 * attribute around them.
 */
export const emailFontStacks: Record<EmailFont, string> = {
  sans: "-apple-system, BlinkMacSystemFont, 'Segoe UI', Roboto, Helvetica, Arial, sans-serif",
  serif: "Georgia, 'Times New Roman', Times, serif",
}

/**
 * These are the four kinds that `mailScenarios` marks with `isCampaign`, so a mail queued under
 * any of them is dated with the server's time. The secretariat's kinds are left out.
 */
export const emailScenarios: readonly { id: CampaignScenario; labelKey: string }[] = [
  { id: 'WELCOME', labelKey: 'emailStudio.scenarios.WELCOME' },
  { id: 'IDLE_GHOSTS', labelKey: 'emailStudio.scenarios.IDLE_GHOSTS' },
  { id: 'NEW_FEATURE', labelKey: 'emailStudio.scenarios.NEW_FEATURE' },
  { id: 'MARKETING', labelKey: 'emailStudio.scenarios.MARKETING' },
]

/** The blocks that the studio can add. */
export const emailBlockTypes: readonly { type: EmailBlockType; labelKey: string }[] = [
  { type: 'heading', labelKey: 'sek.AgentEmailStudio.naglowek' },
  { type: 'text', labelKey: 'sek.AgentEmailStudio.tekst' },
  { type: 'image', labelKey: 'sek.AgentEmailStudio.obrazek' },
  { type: 'numbered', labelKey: 'sek.AgentEmailStudio.punkt01' },
  { type: 'card', labelKey: 'sek.AgentEmailStudio.ramka' },
  { type: 'button', labelKey: 'sek.AgentEmailStudio.przycisk' },
  { type: 'eyebrow', labelKey: 'sek.AgentEmailStudio.etykieta' },
  { type: 'divider', labelKey: 'sek.AgentEmailStudio.linia' },
]

/** How many mails an agent may send in a day. */
export const defaultDailyLimit = 100

/** What the `align` attribute can say. */
export function sideAlign(align: string | undefined): EmailAlign {
  // Compares exactly, so a missing value, `justify` or `CENTER` all end as `left`.
  return align === 'center' || align === 'right' ? align : 'left'
}

/**
 * Differs from `sideAlign` in letting `justify` through, which is a way to set text but not a side
 * to which a picture or table can move.
 */
export function textAlign(align: string | undefined): EmailAlign | 'justify' {
  return align === 'justify' ? align : sideAlign(align)
}

/** One row of the mail's column. Narrow screens reduce the side padding of class "px". */
export function emailRow(html: string, padding: string, align?: string): string {
  // The alignment is given twice and can differ: for `justify` the attribute says left and the
  // style says justify. `html` and `padding` go in as they stand, so the first must be finished
  // markup and the second a CSS value. The result is a bare row and needs a table around it, such
  // as that of `layoutTable`.
  return `<tr><td class="px" align="${sideAlign(align)}" style="padding:${padding};text-align:${textAlign(align)};">${html}</td></tr>`
}
