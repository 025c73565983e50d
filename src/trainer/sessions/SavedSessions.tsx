/*
 * Shows the newest saved trainer sessions in a collapsible section, each row with its details, an
 * export and a delete. Opening the section sets the path that useList reads from, and the records
 * then pass down to the rows as props. The section holds the state of what is open, while a row
 * only calls back. Deleting asks first and then removes the document; no local copy of the list is
 * edited.
 */
import { Download, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { trainerSessionsPath } from '@/core/database/paths'
import type { SesjaTrenera } from '@/core/records/trainer'
import { translate } from '@/core/texts/text'
import { db, deleteDocument, limitTo, orderBy } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { AiReportView } from '@/ui/AiReportView'
import { Badge } from '@/ui/Badge'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Section } from '@/ui/Section'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { stripHintLabels } from '../live/hintText'
import { modeLabelKeys, modeIcons } from '../screen/modes'
import { exportSessionText } from './exportSessionText'

type Session = Stored<SesjaTrenera>

/**
 * Built once outside the component, so each render hands useList the same array. The limit also
 * caps the badge: with 70 sessions saved it shows 50.
 */
const newest = [orderBy('createdAt', 'desc'), limitTo(50)]

/**
 * Stands outside the components, so it takes its texts from translate and not from the useText
 * hook.
 */
async function deleteTrainerSession(uid: string, { id, name }: Session, requestConfirm: RequestConfirm) {
  // A refusal returns before the database is touched.
  if (!(await isConfirmed(requestConfirm, translate('trenerAI.confirmDelete', { name }), 'danger'))) return
  try {
    await deleteDocument(db, trainerSessionsPath(uid, id))
  } catch (error) {
    // A failed delete ends here with a toast. The error is not thrown on, so the row's click
    // handler may leave the promise unawaited.
    console.error('Błąd usuwania sesji trenera:', error)
    setAiToast({ type: 'error', message: translate('trenerAI.deleteError') })
  }
}

interface Props {
  uid: string
  requestConfirm: RequestConfirm
}

/** Read only once somebody has opened it. */
export function SavedSessions({ uid, requestConfirm }: Props) {
  const { t } = useText('trenerAI')
  const [isOpen, setIsOpen] = useState(false)
  // Kept apart from isOpen because it never goes back to false: closing the section leaves the
  // path in place, so opening it again does not start from null.
  const [wasOpened, setWasOpened] = useState(false)
  // One id for the whole list, so at most one row is expanded: opening a second closes the first.
  const [expandedId, setExpandedId] = useState<string | null>(null)
  // The hook has to run on each render, so the null path is what holds the reading back, not a
  // condition around the call.
  const { records, loading, error } = useList<SesjaTrenera>(wasOpened ? trainerSessionsPath(uid) : null, newest)

  function toggle(open: boolean) {
    setIsOpen(open)
    setWasOpened(true)
  }

  function content() {
    // The order matters: records can be empty while loading or after an error, and the empty state
    // must not claim then that nothing is saved.
    if (loading) return <Loading />
    if (error) return <LoadFailed title={t('savedListFailed')} />
    if (records.length === 0) return <EmptyState title={t('savedListEmpty')} />
    return records.map((session) => (
      <SessionRow
        key={session.id}
        session={session}
        open={session.id === expandedId}
        onToggle={() => setExpandedId(session.id === expandedId ? null : session.id)}
        onDelete={() => deleteTrainerSession(uid, session, requestConfirm)}
      />
    ))
  }

  return (
    <div className="panel px-4">
      <Section
        title={t('savedListTitle')}
        badge={records.length > 0 && <Badge>{records.length}</Badge>}
        open={isOpen}
        onToggle={toggle}
      >
        {content()}
      </Section>
    </div>
  )
}

interface RowProps {
  session: Session
  open: boolean
  onToggle: () => void
  onDelete: () => Promise<void>
}

function SessionRow({ session, open, onToggle, onDelete }: RowProps) {
  // No section is given here, because modeLabelKeys holds full keys from two different sections.
  // That is why the other keys in this row carry their prefix too.
  const { t } = useText()
  // An empty company is filtered out of the row's text below, so no separator is left hanging at
  // the end.
  const { name, mode, createdAt, company } = session
  const ModeIcon = modeIcons[mode]
  const saved = new Date(createdAt).toLocaleString('pl-PL', { dateStyle: 'short', timeStyle: 'short' })
  return (
    <ListRow
      leading={<ModeIcon size={16} className="text-muted" />}
      title={name}
      text={[t(modeLabelKeys[mode]), saved, company].filter(Boolean).join(' · ')}
      open={open}
      onClick={onToggle}
      details={<SessionDetails session={session} />}
    >
      <IconButton
        size="sm"
        icon={Download}
        label={t('trenerAI.exportButtonTitle')}
        onClick={() => exportSessionText(session)}
      />
      <IconButton size="sm" icon={Trash2} label={t('trenerAI.deleteSession')} onClick={() => void onDelete()} />
    </ListRow>
  )
}

/**
 * A part without content is left out together with its heading. Tips go through stripHintLabels
 * here, whereas the exported file keeps their text as it was stored.
 */
function SessionDetails({ session: { summary, tips, transcript } }: { session: Session }) {
  const { t } = useText('trenerAI')
  return (
    <div className="flex flex-col gap-4 p-4">
      {summary && (
        <section>
          <h4 className="mb-2 font-semibold">{t('summaryLabel')}</h4>
          <AiReportView content={summary} />
        </section>
      )}
      {tips.length > 0 && (
        <section>
          <h4 className="mb-2 font-semibold">{t('trainerLabel')}</h4>
          {tips.map(({ time, text }, place) => (
            <p key={place}>
              <span className="num text-muted">{time}</span> {stripHintLabels(text)}
            </p>
          ))}
        </section>
      )}
      {transcript && (
        <section>
          <h4 className="mb-2 font-semibold">{t('transcriptLabel')}</h4>
          <p className="wrap-anywhere whitespace-pre-line">{transcript}</p>
        </section>
      )}
    </div>
  )
}
