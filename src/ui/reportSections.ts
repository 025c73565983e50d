// Reads the few marks that AI reports carry. Nothing in a report is ever taken as HTML.

export interface ReportSection {
  /** Null for the text before the first heading. */
  title: string | null
  lines: string[]
}

export function splitReportSections(text: string): ReportSection[] {
  const sections: ReportSection[] = [{ title: null, lines: [] }]
  for (const line of text.split('\n').map((raw) => raw.trimEnd())) {
    const title = /^##?\s+(.+)/.exec(line)?.[1]
    if (title) sections.push({ title, lines: [] })
    // A rule only parts what the cards part already.
    else if (line !== '---') sections[sections.length - 1].lines.push(line)
  }
  return sections.filter(({ title, lines }) => title || lines.some(Boolean))
}

const sectionEmojiColors = [
  ['👤', 'blue'],
  ['💼', 'purple'],
  ['🏢', 'amber'],
  ['🌐', 'cyan'],
  ['💬', 'emerald'],
  ['🚗', 'orange'],
  ['⚠️', 'red'],
  ['📋', 'muted'],
] as const

export type SectionColor = (typeof sectionEmojiColors)[number][1] | 'plain'

export function sectionColor(title: string): SectionColor {
  return sectionEmojiColors.find(([emoji]) => title.includes(emoji))?.[1] ?? 'plain'
}

/** The section that holds the report's conclusion. */
export function isKeySection(title: string): boolean {
  return title.includes('🎯')
}

export type ReportLine =
  | { kind: 'subhead' | 'quote' | 'bullet' | 'paragraph'; text: string }
  | { kind: 'fact'; label: string; text: string }

const lineMarks = [
  ['subhead', /^### /],
  ['quote', /^>\s*/],
  ['bullet', /^[-•]\s+/],
] as const

/** Null for a blank line. */
export function readReportLine(raw: string): ReportLine | null {
  const line = raw.trim()
  if (!line) return null
  for (const [kind, mark] of lineMarks) {
    if (mark.test(line)) return { kind, text: line.replace(mark, '') }
  }
  const fact = /^\*\*([^*]+?):?\*\*:?\s*(.*)/.exec(line)
  return fact ? { kind: 'fact', label: fact[1], text: fact[2] } : { kind: 'paragraph', text: line }
}

export type InlinePiece =
  | { kind: 'plain'; text: string }
  | { kind: 'bold' | 'italic'; text: string }
  | { kind: 'link'; text: string; address: string }

const INLINE_MARK =
  /\[([^[\]]+)\]\((https?:\/\/[^\s)]+)\)|\*\*([^*]+)\*\*|(?<!\*)\*(?![\s*])([^*]+)(?<!\s)\*|(https?:\/\/[^\s<>"')\]]+)/g

export function readInlineMarks(text: string): InlinePiece[] {
  const pieces: InlinePiece[] = []
  let position = 0
  for (const match of text.matchAll(INLINE_MARK)) {
    const [whole, label, address, bold, italic, bareAddress] = match
    pieces.push({ kind: 'plain', text: text.slice(position, match.index) })
    if (bold) pieces.push({ kind: 'bold', text: bold })
    else if (italic) pieces.push({ kind: 'italic', text: italic })
    else pieces.push({ kind: 'link', text: label ?? shortLinkLabel(bareAddress), address: address ?? bareAddress })
    position = match.index + whole.length
  }
  pieces.push({ kind: 'plain', text: text.slice(position) })
  return pieces.filter((piece) => piece.text)
}

export function shortLinkLabel(address: string): string {
  try {
    const { hostname, pathname } = new URL(address)
    return hostname.replace(/^www\./, '') + (pathname === '/' ? '' : shortened(pathname, 25))
  } catch {
    return shortened(address, 40)
  }
}

function shortened(text: string, length: number): string {
  return text.length > length ? `${text.slice(0, length)}…` : text
}
