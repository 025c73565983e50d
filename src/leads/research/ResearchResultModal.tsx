import { RotateCcw, Search } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { httpLink } from '@/core/texts/links'
import type { Lead } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { explainOffline } from '@/platform/callFunction'
import type { Database } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Dialog } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { toggled } from '@/ui/option'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useLatest } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { replacedFields } from '../replacedFields'
import {
  companyDataOf,
  handleAnalyzeResearch,
  type ResearchAnalysis,
  saveCompanyData,
  saveResearchNote,
} from './webResearch'

interface Props {
  researchLead: Lead
  user: { email: string }
  db: Database
  onClose: () => void
}

export function ResearchResultModal({ researchLead, user, db, onClose }: Props) {
  const { t } = useText()
  const latest = useLatest()
  const [analysis, setAnalysis] = useState<ResearchAnalysis | null>(null)
  const [failure, setFailure] = useState('')
  const [isAnalysing, run] = useBusy()
  const town = researchLead.address?.split(',')[0] || t('common.unknown')

  const analyse = (goal?: string) =>
    run(async () => {
      setFailure('')
      try {
        setAnalysis(await latest(handleAnalyzeResearch(researchLead, goal)))
      } catch (error) {
        console.error('Błąd Detektywa:', error)
        setFailure(t('sek.wywiadKlienta.bladDetektywa', { blad: errorMessage(explainOffline(error)) }))
      }
    })

  return (
    <Dialog
      size="lg"
      forReading
      title={t('research.title')}
      subtitle={`${withColon(t('research.checking'))} ${researchLead.name ?? ''} (${town})`}
      onClose={onClose}
    >
      {failure && <Banner tone="danger">{failure}</Banner>}
      {analysis ? (
        <>
          <Findings analysis={analysis} />
          <Refine isAnalysing={isAnalysing} onRefine={analyse} />
          <Savings key={JSON.stringify(companyDataOf(analysis))} {...{ analysis, researchLead, user, db, onClose }} />
          <Button variant="ghost" icon={RotateCcw} onClick={() => setAnalysis(null)}>
            {t('research.newSearch')}
          </Button>
        </>
      ) : (
        <EmptyState
          icon={Search}
          title={t('research.startTitle')}
          text={t('research.startDesc')}
          action={
            <Button variant="primary" size="lg" busy={isAnalysing} onClick={() => void analyse()}>
              {t(isAnalysing ? 'research.analyzing' : 'research.runScan')}
            </Button>
          }
        />
      )}
    </Dialog>
  )
}

const strongScore = 7
const fairScore = 4

function Findings({ analysis }: { analysis: ResearchAnalysis }) {
  const { t } = useText('research')
  const { confidenceScore = 0, financialStatus, identityVerification, lifestyle, facts = [], strategy } = analysis
  const tone = confidenceScore >= strongScore ? 'success' : confidenceScore >= fairScore ? 'warning' : 'danger'
  return (
    <>
      <div className="flex flex-wrap items-center gap-3 rounded-lg bg-fill px-4 py-3">
        <Badge tone={tone} className="h-7 text-md">
          {confidenceScore}/10
        </Badge>
        <div className="min-w-0 flex-1">
          <p className="caption">{t('salesPotential')}</p>
          <p className="wrap-anywhere">{financialStatus}</p>
        </div>
      </div>
      <Part title={t('personProfile')}>{[identityVerification, lifestyle].filter(Boolean).join('\n')}</Part>
      {facts.length > 0 && (
        <Part title={t('findings')}>
          <ul className="list-disc pl-5">
            {facts.map((fact, place) => (
              <li key={place}>{String(fact)}</li>
            ))}
          </ul>
        </Part>
      )}
      {strategy && <Part title={t('strategy')}>"{strategy}"</Part>}
      <Part title={t('sources')}>
        {analysis.sources.map(({ title, url }, place) => {
          const name = `🔗 ${title || t('source', { n: place + 1 })}`
          const address = httpLink(url)
          return (
            <p key={place} className="truncate">
              {address ? (
                <a className="link" href={address} target="_blank" rel="noreferrer">
                  {name}
                </a>
              ) : (
                name
              )}
            </p>
          )
        })}
      </Part>
    </>
  )
}

function Part({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h3 className="mb-1 font-semibold">{title}</h3>
      <div className="wrap-anywhere whitespace-pre-line text-soft">{children}</div>
    </section>
  )
}

interface RefineProps {
  isAnalysing: boolean
  onRefine: (goal: string) => Promise<void>
}

function Refine({ isAnalysing, onRefine }: RefineProps) {
  const { t } = useText('research')
  const [goal, setGoal] = useState('')
  const refine = () => void (goal.trim() && onRefine(goal.trim()))
  return (
    <div className="flex gap-2">
      <TextInput
        className="flex-1"
        aria-label={t('sniperPlaceholder')}
        placeholder={t('sniperPlaceholder')}
        value={goal}
        onChange={setGoal}
        onEnter={refine}
      />
      <Button size="lg" busy={isAnalysing} onClick={refine}>
        {t('refine')}
      </Button>
    </div>
  )
}

function Savings({ analysis, researchLead, user, db, onClose }: Props & { analysis: ResearchAnalysis }) {
  const { t } = useText('research')
  const companyData = companyDataOf(analysis)
  const found = replacedFields(researchLead, companyData ?? {})
  // Somebody else of the same name may stand in the web: what was typed goes only where it is ticked.
  const [chosen, setChosen] = useState(() => found.filter(({ isTyped }) => !isTyped).map(({ field }) => field))
  const data = Object.fromEntries(chosen.map((field) => [field, companyData?.[field]]))

  async function save(write: Promise<void>, done: string): Promise<boolean> {
    try {
      await write
      setAiToast({ type: 'success', message: done })
      return true
    } catch (error) {
      setAiToast({ type: 'error', message: errorMessage(error) })
      return false
    }
  }
  async function addToHistory() {
    const write = saveResearchNote(db, researchLead.id, user.email, analysis)
    if (await save(write, `✅ ${t('reportSaved')}`)) onClose()
  }

  return (
    <>
      {found.length > 0 && (
        <Part title={t('companyData')}>
          <div className="flex flex-col gap-1">
            {found.map(({ field, text }) => (
              <Checkbox
                key={field}
                label={text}
                checked={chosen.includes(field)}
                onChange={() => setChosen(toggled(chosen, field))}
              />
            ))}
          </div>
        </Part>
      )}
      <div className="flex flex-wrap gap-2">
        {found.length > 0 && (
          <Button
            disabled={chosen.length === 0}
            onClick={() => save(saveCompanyData(db, researchLead.id, data, user.email), t('crmUpdated'))}
          >
            {t('updateCrm')}
          </Button>
        )}
        <Button variant="primary" onClick={addToHistory}>
          {t('addToHistory')}
        </Button>
      </div>
    </>
  )
}
