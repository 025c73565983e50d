import { withShownMoney } from '@/core/amounts/formatAmounts'
import { AiReportView } from '@/ui/AiReportView'
import { classes } from '@/ui/classes'

/** A talk that the trainer summed up has headings; all else is plain text. */
export function EntryText({ text, className }: { text: string; className?: string | false }) {
  if (/^## /m.test(text)) return <AiReportView content={text} />
  return <p className={classes('wrap-anywhere whitespace-pre-line', className)}>{withShownMoney(text)}</p>
}
