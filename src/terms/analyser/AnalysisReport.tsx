/*
 * Lays out what an analysis has to show, for the insurers' terms and for legal acts alike. While
 * there is no answer, one card holds either the progress of the run or a hint on how to begin;
 * afterwards the answer stands above whatever the caller passes as children. Longer details are
 * cut into headed sections, and a section that speaks of two products is set in two columns.
 */
import { BookOpen } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import { Loading } from '@/ui/Loading'
import { useText } from '@/ui/useText'
import { productsIn } from './productsIn'

interface Props {
  /** Null while there is none. */
  answer: string | null
  /** Set while a run is going on. */
  step: string
  emptyText: string
  /** A line between the heading and the answer. */
  verdict?: ReactNode
  children?: ReactNode
  onClose: () => void
}

/** The right half of the analyser: the report, the run that makes it, or what to do first. */
export function AnalysisReport({ answer, step, emptyText, verdict, children, onClose }: Props) {
  const { t } = useText('owuAnalyzer')
  // Only null means that there is no report. An empty answer still opens it, so the details and
  // the close button stay within reach.
  if (answer === null)
    return (
      <Card className={classes('flex min-h-64 items-center justify-center', step && 'narrow:order-first')}>
        {step ? <Loading text={step} /> : <EmptyState icon={BookOpen} title={t('systemReady')} text={emptyText} />}
      </Card>
    )

  return (
    <div className="flex min-w-0 flex-col gap-3 narrow:order-first">
      <Card title={t('expertReport')}>
        {verdict}
        <Prose text={answer} />
      </Card>
      {children}
      <footer className="flex items-center gap-3">
        <span className="caption flex-1">{t('protocol')}</span>
        <Button onClick={onClose}>{t('close')}</Button>
      </footer>
    </div>
  )
}

/**
 * The text is rendered as plain text: line breaks are kept, but markup or Markdown in an answer
 * shows as typed.
 */
export function Prose({ text }: { text: string }) {
  return <p className="wrap-anywhere whitespace-pre-line">{text.trim()}</p>
}

/** Sections begin with "###". */
export function DetailSections({ details }: { details: string }) {
  const { t } = useText('owuAnalyzer')
  // "### A\nx\n### B\ny" gives two sections, since the empty part before the first mark is
  // dropped. Text that stands before the first mark becomes a section too.
  const sections = details.split('###').filter((part) => part.trim())
  return (
    <Card title={t('technicalDetails')}>
      <div className="flex flex-col gap-4">
        {sections.map((section, index) => {
          // Trimming first removes the space after the mark and blank lines, so the first line
          // left is the title.
          const [title, ...lines] = section.trim().split('\n')
          // A second part is what decides on two columns. Without one the section takes the full
          // width, and a section with a title alone gets an empty text.
          const [one, other] = productsIn(lines.join('\n'))
          return (
            <section key={index} className="flex flex-col gap-1.5">
              <h3 className="font-semibold">{title}</h3>
              {other === undefined ? (
                <Prose text={one ?? ''} />
              ) : (
                <div className="flex items-start gap-3 narrow:flex-col">
                  <Side text={one} />
                  <span className="caption self-center"> VS </span>
                  <Side text={other} />
                </div>
              )}
            </section>
          )
        })}
      </div>
    </Card>
  )
}

function Side({ text }: { text: string }) {
  return (
    <div className="min-w-0 flex-1 rounded-lg bg-fill p-3 narrow:w-full">
      <Prose text={text} />
    </div>
  )
}
