import { useEffect, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { trainerSessionsPath } from '@/core/database/paths'
import type { SesjaTrenera, TrainerLeadContext, TrainerMode } from '@/core/records/trainer'
import { hasAi } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { formatDateTime } from '@/core/time/formatDates'
import { addDocument, db } from '@/platform/database'
import { checkSpeechSupport } from '@/platform/speechRecogniser'
import { useKatalogOwuSzkody } from '@/terms/catalogue'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Page } from '@/ui/Page'
import { Segments } from '@/ui/Segments'
import { useLeaveQuestion } from '@/ui/unsavedDraft'
import { useText } from '@/ui/useText'
import { type HeardTalk, leadOnScreen, otherWaiting } from './desk/deskState'
import { type DeskDeps, TrainerDesk } from './desk/TrainerDesk'
import { sprawdzSluchanieSpotkan } from './engine/listener'
import { HintPanel } from './live/HintPanel'
import { openPrompterProgram } from './live/prompterDocument'
import { ConsentDialog } from './meeting/ConsentDialog'
import { MeetingPanel } from './meeting/MeetingPanel'
import { MetricsPanel } from './meeting/MetricsPanel'
import { InsurerChoice } from './screen/InsurerChoice'
import { LeadBar } from './screen/LeadBar'
import { modeIcons } from './screen/modes'
import { SummaryPanel } from './screen/SummaryPanel'
import { TalkControls } from './screen/TalkControls'
import { TranscriptBox } from './screen/TranscriptBox'
import { SavedSessions } from './sessions/SavedSessions'
import { useStore } from './Store'

interface Props extends DeskDeps {
  leadContext: TrainerLeadContext | null
  /** He may practise presenting KELVO itself. */
  isPresenter: boolean
  onClearLeadContext: () => void
  onReturnToLead: (leadId: string) => void
  /** Told with whom the talk is that a microphone hears, or an empty name; null when none does. */
  onHearing: (client: string | null) => void
  requestConfirm: RequestConfirm
}

/** Listens to a sales talk: hints while it lasts, a summary after it. It stays while other views show. */
export function TrenerAI({ leadContext, isPresenter, onClearLeadContext, onReturnToLead, ...others }: Props) {
  const { onHearing, requestConfirm, ...deps } = others
  const { t } = useText('trenerAI')
  const { t: text } = useText()
  const [desk] = useState(() => new TrainerDesk(deps))
  const [speech] = useState(checkSpeechSupport)
  const [meetings] = useState(sprawdzSluchanieSpotkan)
  const [isAskingConsent, setIsAskingConsent] = useState(false)
  const catalogue = useKatalogOwuSzkody(db)
  const state = useStore(desk)
  const { mode, flavour, activity, talk, progress, notes } = state
  const isListening = activity !== 'idle'
  const isBusy = isListening || progress !== null
  const lead = leadOnScreen(state)
  const { uid } = deps
  const heard = activity === 'listening' ? (talk?.lead?.name ?? '') : null

  useEffect(() => desk.open(), [desk])
  useEffect(() => desk.link(leadContext), [desk, leadContext])
  useEffect(() => {
    onHearing(heard)
    return () => onHearing(null)
  }, [onHearing, heard])
  const isAtRisk = state.unfiled.length > 0 || state.waiting.some(({ isKept }) => !isKept)
  useLeaveQuestion(isBusy || isAtRisk)

  function toggle() {
    if (mode !== 'meeting') return desk.toggleListening()
    if (activity === 'listening') return void desk.finishMeetingListening()
    if (meetings.ok) return setIsAskingConsent(true)
    setAiToast({ type: 'error', message: translate('sek.TrenerAI.sluchanieSpotkanDzialaWChromeAlbo') })
  }

  function startMeeting() {
    setIsAskingConsent(false)
    void desk.startMeetingListening()
  }

  return (
    <Page
      title={
        <>
          {t('title')} <span className="text-accent-text">{t('titleColored')}</span>
        </>
      }
      text={t('description')}
      actions={<Badge>{t('badge')}</Badge>}
    >
      {!hasAi && <Banner tone="warning">{text('sek.aiFlags.funkcjaNieskonfigurowana')}</Banner>}
      {lead && (
        <LeadBar
          lead={lead}
          noteCount={notes.count}
          disabled={isListening}
          onReturn={() => onReturnToLead(lead.id)}
          onUnlink={onClearLeadContext}
        />
      )}
      {speech.reason && mode !== 'meeting' && (
        <Banner tone="warning" title={t('browserWarnTitle')}>
          {speech.reason === 'brave' ? t('browserWarnBrave') : t('browserWarnNoApi')}
        </Banner>
      )}
      <ModeSwitch mode={mode} disabled={isListening} onChange={desk.changeTrainerMode} />
      {mode === 'live' && lead && <Banner>{text('sek.TrenerAI.zywyTrenerNieZapisujePodsumowaniaDo')}</Banner>}

      {mode === 'meeting' && (
        <MeetingPanel ability={meetings} state={state} levels={desk.levels} hasLead={lead !== null} />
      )}
      {mode === 'meeting' && talk?.liczby && !isListening && <MetricsPanel metrics={talk.liczby} />}
      {isAskingConsent && <ConsentDialog onStart={startMeeting} onClose={() => setIsAskingConsent(false)} />}

      {isPresenter && mode === 'live' && !lead && (
        <Segments
          label={t('flavourLabel')}
          options={[
            { value: 'insurance', label: text('sek.TrenerAI.sprzedazUbezpieczen') },
            { value: 'pitch', label: text('sek.TrenerAI.prezentacjaKelvo') },
          ]}
          value={flavour}
          disabled={isListening}
          onChange={desk.chooseFlavour}
        />
      )}
      {mode === 'live' && (
        <Card
          title={t('suflerTitle')}
          text={t('suflerCombinedDesc')}
          actions={<Button onClick={openPrompterProgram}>{t('suflerOpen')}</Button>}
        />
      )}

      <Card className="flex flex-col gap-4">
        <InsurerChoice
          state={state}
          catalogue={catalogue}
          disabled={isListening}
          onChoose={(company) => void desk.chooseCompany(company, catalogue.katalog ?? [])}
        />
        <TalkControls
          state={state}
          onToggle={toggle}
          onClear={desk.clearTrainerScreen}
          onSave={uid ? (session) => saveTrainerSession(uid, session) : undefined}
        />
        {mode !== 'meeting' && <p className="caption">{t('autoRestartNote')}</p>}
      </Card>

      {state.unfiled.map((note, place) => (
        <Banner
          key={place}
          tone="danger"
          action={
            <Button size="sm" onClick={() => desk.fileAgain(note)}>
              {t('saveToLeadAgain')}
            </Button>
          }
          onClose={() => desk.dropUnfiled(note)}
        >
          {t('notOnLead', { name: note.lead.name })}
        </Banner>
      ))}
      {otherWaiting(state).map((heard) => (
        <Banner
          key={heard.talk.startedAt}
          tone="warning"
          title={t('heardButNotSummarized')}
          action={
            <Button size="sm" disabled={isBusy} onClick={() => desk.summarizeWaiting(heard)}>
              {t('summarizeHeard')}
            </Button>
          }
          onClose={() =>
            requestConfirm(t('confirmDelete', { name: nameOf(heard) }), () => desk.dropWaiting(heard), 'danger')
          }
        >
          {nameOf(heard)}
        </Banner>
      ))}
      <div className="grid grid-cols-2 items-start gap-3 @max-3xl/area:grid-cols-1">
        <TranscriptBox text={state.shown} />
        {mode === 'live' ? (
          <HintPanel hints={state.hints} isAsking={state.isAsking} />
        ) : (
          <SummaryPanel state={state} onSummarize={desk.summarize} />
        )}
      </div>
      {uid && <SavedSessions uid={uid} requestConfirm={requestConfirm} />}
    </Page>
  )
}

const nameOf = ({ talk: { startedAt, lead } }: HeardTalk) =>
  [formatDateTime(startedAt), lead?.name].filter(Boolean).join(', ')

interface SwitchProps {
  mode: TrainerMode
  disabled: boolean
  onChange: (mode: TrainerMode) => void
}

function ModeSwitch({ mode, disabled, onChange }: SwitchProps) {
  const { t } = useText()
  return (
    <Segments
      label={t('trenerAI.modeLabel')}
      options={[
        { value: 'record', label: t('trenerAI.modeRecord'), icon: modeIcons.record },
        { value: 'meeting', label: t('sek.TrenerAI.spotkanieOnline'), icon: modeIcons.meeting },
        { value: 'live', label: t('trenerAI.modeLive'), icon: modeIcons.live },
      ]}
      value={mode}
      disabled={disabled}
      onChange={onChange}
    />
  )
}

async function saveTrainerSession(uid: string, session: SesjaTrenera): Promise<boolean> {
  try {
    await addDocument(db, trainerSessionsPath(uid), session)
    setAiToast({ type: 'success', message: translate('trenerAI.savedSuccess') })
    return true
  } catch (error) {
    console.error('Błąd zapisu sesji trenera:', error)
    setAiToast({ type: 'error', message: translate('trenerAI.saveError') })
    return false
  }
}
