/*
 * Puts a question to the terms of one insurer, or of two in comparison, and keeps past answers for
 * later. Base and segment narrow the catalogue to a scope, the sides are chosen within it, and a
 * run turns sides and question into a report and a history entry. A change of base, segment or
 * mode drops the report, because it no longer fits the form. A history entry fills the form again
 * and rebuilds its report from the stored answer, without a new run.
 */
import { useRef, useState } from 'react'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import type { SetToast } from '@/ui/toastMessage'
import { db } from '@/platform/database'
import { isRecorderDictation } from '@/platform/recorder'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { MicToggle } from '@/ui/dictation/MicToggle'
import { useVoiceRecognition } from '@/ui/dictation/useVoiceRecognition'
import { Field } from '@/ui/Field'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { Textarea } from '@/ui/Textarea'
import { useText } from '@/ui/useText'
import { segmentyOwu } from '../catalogue'
import { useLibraryProducts } from '../useLibraryProducts'
import type { AnalyserProps } from './analyserProps'
import { addToHistory, type AnalyzerHistoryEntry, readHistory } from './analysisHistory'
import { AnalysisReport, DetailSections, Prose } from './AnalysisReport'
import {
  type AnalysisMode,
  type ChosenSide,
  type OwuAnalysisResult,
  owuResultOf,
  type ProductBase,
  runOwuAnalysis,
} from './runOwuAnalysis'
import type { AnalyzerChunkCache } from './searchTerms'
import { SideFields } from './SideFields'

/**
 * Both sides start from this one object and return to it. Changes replace a side by a new object,
 * so it must not be altered in place.
 */
const noSide: ChosenSide = { company: '', productId: '' }
const focusDelayMs = 300

/** Questions on insurers' terms. */
export function TermsAnalyser({ leads, setAiToast }: AnalyserProps) {
  const { t } = useText('owuAnalyzer')
  const { catalogue, hasFailed, reload } = useLibraryProducts()
  const [mode, setMode] = useState<AnalysisMode>('single')
  const [base, setBase] = useState<ProductBase>('individual')
  // Empty means that products of every segment are in scope.
  const [segment, setSegment] = useState('')
  const [a, setA] = useState(noSide)
  const [b, setB] = useState(noSide)
  const [question, setQuestion] = useState('')
  const [result, setResult] = useState<OwuAnalysisResult | null>(null)
  const [step, setStep] = useState('')
  // The function itself is passed, so the stored history is read on the first render and not on
  // each one.
  const [history, setHistory] = useState(readHistory)
  // The state holds one Map for as long as the component is mounted, and each run gets the same
  // one, so what a run puts there is at hand for the next. It has no setter, as filling it needs
  // no new render.
  const [analyzerChunkCache] = useState<AnalyzerChunkCache>(() => new Map())
  const top = useRef<HTMLDivElement>(null)
  const voice = useQuestionDictation(setAiToast, setQuestion)

  // A product without the grupowy mark counts as individual: undefined === true is false, which
  // equals the comparison on the right when base is "individual".
  const ofBase = catalogue.filter(({ grupowy }) => (grupowy === true) === (base === 'group'))
  const scope = segment ? ofBase.filter((product) => product.segment === segment) : ofBase
  // Taken from the whole base and not from the scope; otherwise choosing one segment would remove
  // all others from the list. The order is that of segmentyOwu, and segments without a product in
  // this base are left out.
  const segments = segmentyOwu.filter((name) => ofBase.some((product) => product.segment === name))

  /** The report stands there, on a phone above the form. */
  const showTop = () => top.current?.scrollIntoView({ block: 'start' })

  // Sides are chosen within a scope. When it changes, a chosen insurer or product may no longer be
  // among the options, so both sides go, and the report on them too.
  function forgetSides() {
    setA(noSide)
    setB(noSide)
    setResult(null)
  }

  // The values used here are those of the render in which the button was pressed, even if the form
  // changes during the run. That is why the question is emptied only if the field still holds the
  // text that was asked, and why the history entry names the sides that were really analysed.
  async function run() {
    // The button is not disabled by a run, so a second press ends here while a step is shown.
    if (step) return
    const asked = { mode, base, a, b, question, leads, catalogue, scope }
    // Reporting a step removes the old report, which makes room for the progress text. The step is
    // cleared however the run ends, since a leftover one would block the next run.
    const outcome = await runOwuAnalysis({ db, analyzerChunkCache }, asked, (text) => {
      setStep(text)
      setResult(null)
    }).finally(() => setStep(''))
    if (!outcome) return
    // A notice is shown as an error and leaves the question in place, so it can be corrected and
    // asked again. Nothing enters the history.
    if ('notice' in outcome) return setAiToast({ type: 'error', message: outcome.notice })
    setResult(outcome.result)
    // The next question may be begun already.
    setQuestion((typed) => (typed === question ? '' : typed))
    showTop()
    // The entry keeps outcome.said and not the finished result, because restore builds the result
    // from it with owuResultOf.
    setHistory(
      addToHistory({
        id: Date.now(),
        companyA: a.company,
        productIdA: a.productId,
        companyB: b.company,
        productIdB: b.productId,
        question,
        mode,
        category: base,
        analysis: outcome.said,
      }),
    )
  }

  function restore(entry: AnalyzerHistoryEntry) {
    // An entry without a category leaves the base as it is.
    if (entry.category) setBase(entry.category)
    // The entry does not record a segment. One still set could hide its insurer or product from
    // the options.
    setSegment('')
    setMode(entry.mode)
    setA({ company: entry.companyA, productId: entry.productIdA })
    setB({ company: entry.companyB, productId: entry.productIdB })
    setQuestion(entry.question)
    setResult(owuResultOf(entry.analysis))
    showTop()
  }

  const isBattle = mode === 'battle'
  return (
    <div
      ref={top}
      className="grid scroll-mt-20 grid-cols-[minmax(17rem,22rem)_1fr] items-start gap-3 narrow:grid-cols-1"
    >
      <div className="flex min-w-0 flex-col gap-3">
        <Card
          title={t('sourceOwu')}
          actions={
            <Button
              variant="ghost"
              size="sm"
              onClick={() => {
                // Clears sides, report and question, while base, segment and mode stay as chosen.
                forgetSides()
                setQuestion('')
              }}
            >
              {t('clearFilters')}
            </Button>
          }
        >
          <div className="flex flex-col gap-3">
            {hasFailed && <LoadFailed title={t('nieWczytano')} onRetry={reload} />}
            <Segments
              block
              label={t('sourceOwu')}
              options={[
                { value: 'individual', label: t('tabIndividual') },
                { value: 'group', label: t('tabGroup') },
              ]}
              value={base}
              onChange={(chosen) => {
                setBase(chosen)
                // The segments on offer depend on the base, so the one chosen may not exist in the
                // other.
                setSegment('')
                forgetSides()
              }}
            />
            <Select
              label={t('allSegments')}
              options={[
                { value: '', label: t('allSegments') },
                ...segments.map((name) => ({ value: name, label: name })),
              ]}
              value={segment}
              onChange={(chosen) => {
                setSegment(chosen)
                forgetSides()
              }}
            />
            <Segments
              block
              label={t('runAnalysis')}
              options={[
                { value: 'single', label: t('modeAnalysis') },
                { value: 'battle', label: t('modeComparison') },
              ]}
              value={mode}
              onChange={(chosen) => {
                setMode(chosen)
                // The sides stay on a change of mode, so a second insurer chosen earlier is there
                // again on return to the comparison.
                setResult(null)
              }}
            />
            <SideFields label={t(isBattle ? 'insurerA' : 'insurer')} {...{ base, scope }} side={a} onChange={setA} />
            {isBattle && <SideFields label={t('insurerB')} {...{ base, scope }} side={b} onChange={setB} />}
            <Field
              label={t('questionLabel')}
              id="guide-owu-pytanie"
              hint={voice.interimText}
              actions={
                <MicToggle voice={voice} size="sm" label={t('startRecording')} listeningLabel={t('stopRecording')} />
              }
            >
              <Textarea
                autoGrow
                rows={4}
                value={question}
                onChange={setQuestion}
                placeholder={t(voice.isListening ? 'listeningPlaceholder' : 'questionPlaceholder')}
                onFocus={({ currentTarget: area }) =>
                  setTimeout(() => area.scrollIntoView({ block: 'center', behavior: 'smooth' }), focusDelayMs)
                }
              />
            </Field>
            <Button variant="primary" size="lg" block disabled={!a.company || !question} onClick={run}>
              {step || t('runAnalysis')}
            </Button>
          </div>
        </Card>
        {history.length > 0 && (
          <Card title={t('history')} flush>
            {history.map((entry) => (
              <ListRow
                key={entry.id}
                title={`${entry.category === 'group' ? '[GRUP]' : '[IND]'} ${entry.companyA}${entry.mode === 'battle' ? ` vs ${entry.companyB}` : ''}`}
                text={entry.question}
                onClick={() => restore(entry)}
              />
            ))}
          </Card>
        )}
      </div>
      <AnalysisReport
        answer={result && result.answer}
        step={step}
        emptyText={t('systemReadyDesc')}
        verdict={
          isBattle &&
          result?.winner && (
            <p className="mb-2 font-semibold text-accent-text">
              {t('recommendation')} {result.winner}
            </p>
          )
        }
        onClose={() => {
          // The sides stay, ready for another question about the same products.
          setResult(null)
          setQuestion('')
        }}
      >
        <DetailSections details={result?.details ?? ''} />
        <Card title={t('hooksExclusions')}>
          <Prose text={result?.warning ?? ''} />
        </Card>
      </AnalysisReport>
    </div>
  )
}

/**
 * Joins dictation to the question field and tells by toasts when listening begins and ends. With a
 * recorder the closing toast comes along with the text; otherwise it comes when listening stops,
 * so each way gives it from one place only.
 */
function useQuestionDictation(setAiToast: SetToast, setQuestion: (change: (old: string) => string) => void) {
  const { t } = useText()
  const isRecorder = isRecorderDictation()
  return useVoiceRecognition({
    onStart: () => setAiToast(t('owuAnalyzer.toastListening')),
    onText(spoken) {
      // Works on the field's newest text, so words typed or spoken since the last render are not
      // lost.
      setQuestion((old) => mergeDictatedText(old, spoken))
      if (isRecorder) setAiToast(t('owuAnalyzer.toastRecordingStop'))
    },
    onStop: () => !isRecorder && setAiToast(t('owuAnalyzer.toastRecordingStop')),
  })
}
