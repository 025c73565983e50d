/*
 * Lets the user put a question to one legal act or to all of them, and shows the answer with its
 * details and citations. The acts are read when the view comes to the front, and a run works on
 * the acts, choice and question of the moment it was started. The progress text doubles as the
 * sign that a run is going on: it labels the button, fills the report's place and holds back a
 * second run.
 */
import { useEffect, useRef, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { dataPath, legalActsCollection } from '@/core/database/paths'
import type { AktPrawny } from '@/core/records/terms'
import { db, readList } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { LoadFailed } from '@/ui/LoadFailed'
import { Select } from '@/ui/Select'
import { Textarea } from '@/ui/Textarea'
import { useText } from '@/ui/useText'
import type { AnalyserProps } from './analyserProps'
import { AnalysisReport, Prose } from './AnalysisReport'
import { type LegalAnalysisResult, runLegalAnalysis } from './runLegalAnalysis'
import { byPolishOrder } from './SideFields'

interface Props extends AnalyserProps {
  /** The acts are read each time it comes to the front. */
  isShown: boolean
}

/** Questions on the legal acts of the library. */
export function LegalAnalyser({ isShown, leads, setAiToast }: Props) {
  const { t } = useText('owuAnalyzer')
  const [acts, setActs] = useState<readonly Stored<AktPrawny>[]>([])
  const [hasFailed, setHasFailed] = useState(false)
  // An empty id stands for all acts, as in the first option of the list.
  const [chosenAct, setChosenAct] = useState('')
  const [question, setQuestion] = useState('')
  const [result, setResult] = useState<LegalAnalysisResult | null>(null)
  const [step, setStep] = useState('')
  const top = useRef<HTMLDivElement>(null)

  // The view stays mounted while hidden, so mounting alone would read the acts once at most.
  // Depending on isShown reads them again at each return, which brings in acts added meanwhile.
  useEffect(() => {
    if (!isShown) return
    readList<AktPrawny>(db, dataPath(legalActsCollection)).then(
      (found) => {
        // An act without a name sorts as an empty text, ahead of the named ones, instead of
        // breaking the comparison.
        setActs(found.toSorted((a, b) => byPolishOrder(a.name ?? '', b.name ?? '')))
        setHasFailed(false)
      },
      (error: unknown) => {
        console.error('[OwuAnalyzerView]', error)
        // Acts from an earlier read stay in the list and can still be asked about. The next read
        // that succeeds takes the message away.
        setHasFailed(true)
      },
    )
  }, [isShown])

  async function run() {
    // The button stays enabled during a run, so a second press has to be stopped here.
    if (step) return
    // The old report goes only when the first step is reported, so a run that ends before any step
    // leaves it standing. The step is cleared in finally, because a run that throws would
    // otherwise block all later ones.
    const outcome = await runLegalAnalysis(db, { acts, chosenAct, question, leads }, (text) => {
      setStep(text)
      setResult(null)
    }).finally(() => setStep(''))
    // Without an outcome there is nothing to show, and the question stays as typed.
    if (!outcome) return
    if ('notice' in outcome) return setAiToast({ type: 'error', message: outcome.notice })
    setResult(outcome.result)
    // The next question may be begun already.
    setQuestion((typed) => (typed === question ? '' : typed))
    top.current?.scrollIntoView({ block: 'start' })
  }

  return (
    <div
      ref={top}
      className="grid scroll-mt-20 grid-cols-[minmax(17rem,22rem)_1fr] items-start gap-3 narrow:grid-cols-1"
    >
      <Card title={t('sourceLegal')}>
        <div className="flex flex-col gap-3">
          <Banner tone="warning">{t('legalDisclaimer')}</Banner>
          {hasFailed && <LoadFailed title={t('nieWczytano')} />}
          <Field label={t('legalActLabel')}>
            <Select
              options={[
                { value: '', label: t('legalActAll') },
                ...acts.map(({ id, name, validAsOf }) => ({
                  value: id,
                  label: validAsOf ? `${name} (${validAsOf})` : name,
                })),
              ]}
              value={chosenAct}
              onChange={setChosenAct}
            />
          </Field>
          <Field label={t('questionLabel')}>
            <Textarea
              autoGrow
              rows={4}
              value={question}
              onChange={setQuestion}
              placeholder={t('legalQuestionPlaceholder')}
            />
          </Field>
          <Button variant="primary" size="lg" block disabled={!question} onClick={run}>
            {step || t('runAnalysis')}
          </Button>
        </div>
      </Card>
      <AnalysisReport
        answer={result && result.answer}
        step={step}
        emptyText={t('legalSystemReadyDesc')}
        onClose={() => {
          // Closing empties the question as well, but keeps the chosen act for the next one.
          setResult(null)
          setQuestion('')
        }}
      >
        <Card title={t('technicalDetails')}>
          <Prose text={result?.details ?? ''} />
        </Card>
        {!!result?.citations.length && (
          <Card title={t('legalCitations')}>
            <ul className="flex flex-col gap-1">
              {result.citations.map((citation, index) => (
                <li key={index}>{citation}</li>
              ))}
            </ul>
          </Card>
        )}
        <Banner tone="warning">{t('legalDisclaimer')}</Banner>
      </AnalysisReport>
    </div>
  )
}
