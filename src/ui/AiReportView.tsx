/*
 * Turns the text of an AI report into cards, in one pass from the whole to the smallest piece. The
 * text is split into sections, each section becomes a card, each of its lines is drawn by its
 * kind, and the text inside a line is cut into plain, bold, italic and link pieces. The reading
 * rules sit in reportSections, while the components here only choose the markup. Nothing here
 * keeps state, so the position in the list is enough as a key.
 */
import { ExternalLink } from 'lucide-react'
import {
  isKeySection,
  readInlineMarks,
  readReportLine,
  type ReportSection,
  type SectionColor,
  sectionColor,
  splitReportSections,
} from './reportSections'
import { classes } from './classes'
import { softTones } from './tones'

/**
 * The Record type demands an entry for each SectionColor, so a colour added there won't compile
 * until it has its classes here.
 */
const headerColors: Record<SectionColor, string> = {
  blue: softTones.info,
  purple: 'bg-lost-bg text-lost-fg',
  amber: softTones.warning,
  cyan: softTones.teal,
  emerald: softTones.success,
  orange: 'bg-nocontact-bg text-nocontact-fg',
  red: softTones.danger,
  muted: 'bg-fill text-muted',
  plain: 'bg-fill text-text',
}

/** An AI report as cards, one for each "## " heading. */
export function AiReportView({ content }: { content: string | null | undefined }) {
  // Null, undefined and an empty text all draw nothing, so a caller can pass a report that doesn't
  // exist yet.
  if (!content) return null
  return (
    <div className="flex flex-col gap-3 wrap-break-word">
      {splitReportSections(content).map((section, index) => (
        <ReportCard key={index} {...section} />
      ))}
    </div>
  )
}

function ReportCard({ title, lines }: ReportSection) {
  const body = (
    <div className="flex flex-col gap-1.5">
      {lines.map((line, index) => (
        <ReportLineView key={index} line={line} />
      ))}
    </div>
  )

  // Lines that belong to no heading get no card. This check has to come first, because the steps
  // below need the title as a string.
  if (title === null) return <div className="text-sm text-soft">{body}</div>
  // The key section has its own accent look, so the leading target sign is dropped: "🎯 Jedna
  // rzecz" is shown as "Jedna rzecz". The same sign further inside a title stays.
  if (isKeySection(title)) {
    return (
      <section className="rounded-lg border-l-3 border-accent bg-accent-soft px-4 py-3">
        <h3 className="mb-1.5 font-semibold text-accent-text">{title.replace(/^🎯\s*/u, '')}</h3>
        {body}
      </section>
    )
  }
  // When all the lines are empty strings, only the coloured heading is drawn, without an empty
  // padded box under it.
  return (
    <section className="overflow-hidden rounded-lg border">
      <h3 className={classes('px-4 py-2 font-semibold', headerColors[sectionColor(title)])}>{title}</h3>
      {lines.some(Boolean) && <div className="px-4 py-3">{body}</div>}
    </section>
  )
}

function ReportLineView({ line: raw }: { line: string }) {
  const line = readReportLine(raw)
  // Lines for which readReportLine gives no result leave no element behind, so they add no gap to
  // the column.
  if (!line) return null
  const text = <InlineText text={line.text} />

  // There is no default, so a new kind of line needs its own case here.
  switch (line.kind) {
    case 'subhead':
      return <h4 className="text-sm font-semibold text-soft not-first:mt-2">{text}</h4>
    case 'quote':
      return <blockquote className="border-l-2 border-line-strong pl-3 text-soft italic">{text}</blockquote>
    case 'bullet':
      return (
        <p className="flex gap-2">
          <span aria-hidden className="mt-2 size-1.25 flex-none rounded-full bg-faint" />
          <span className="min-w-0">{text}</span>
        </p>
      )
    // A label with its value. With an empty value a muted dash takes its place, so the row still
    // shows that nothing was given.
    case 'fact':
      return (
        <p className="flex gap-x-3 narrow:flex-col md:items-baseline">
          <span className="flex-none text-xs text-muted md:w-36">{line.label}</span>
          <span className={classes('min-w-0', !line.text && 'text-muted')}>{line.text ? text : '—'}</span>
        </p>
      )
    case 'paragraph':
      return <p>{text}</p>
  }
}

/**
 * The as const keeps the values as exact tag names, which lets JSX accept the looked-up Tag.
 */
const inlineTags = { bold: 'strong', italic: 'em' } as const

function InlineText({ text }: { text: string }) {
  return readInlineMarks(text).map((piece, index) => {
    if (piece.kind === 'plain') return piece.text
    // Plain pieces have already returned, so whatever isn't a link is bold or italic and has an
    // entry in inlineTags.
    if (piece.kind !== 'link') {
      const Tag = inlineTags[piece.kind]
      return <Tag key={index}>{piece.text}</Tag>
    }
    // Opens in a new tab, and the rel values keep the opened page from getting a handle on this
    // window or the referrer.
    return (
      <a
        key={index}
        href={piece.address}
        target="_blank"
        rel="noopener noreferrer"
        className="font-medium wrap-anywhere text-accent-text underline underline-offset-2"
      >
        {piece.text}
        <ExternalLink size={12} className="ml-1 inline align-baseline" />
      </a>
    )
  })
}
