/*
 * Draws the card for the client whose turn it is in a walk through the call list. The item
 * supplies the facts, `mode` the place in the walk and the ways to go on or leave, and `on` the
 * actions that reach beyond the card. The words to say come from `CallScript`, the smaller actions
 * from `QueueActions`. The card keeps no state of its own: going on means calling `mode.next`,
 * after which the parent passes another item.
 */
import { CalendarClock, Check, MessageCircleQuestion, Phone, SkipForward } from 'lucide-react'
import { isAhead } from '@/core/leads/leadMeetings'
import { hasAi } from '@/core/settings'
import { isAiFunctionEnabled } from '@/platform/aiFlags'
import { formatPhone } from '@/core/contact/phoneNumbers'
import type { Absence } from '@/core/records/office'
import { translateStoredValue, withColon } from '@/core/texts/text'
import { warsawTermIn } from '@/leads/contact/callRules'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { findAbsenceOn } from '../agendas'
import type { AppointmentItem, SecretariatQueueItem } from '../workQueue'
import { CallScript } from './CallScript'
import { itemDetail, renewalDetail, withSource } from './itemTexts'
import { QueueActions, type QueueHandlers } from './QueueActions'
import { isClientMeeting } from './queueLists'
import { ItemBadges } from './QueueRow'
import type { CallMode } from './useCallMode'

interface Props {
  item: SecretariatQueueItem
  tone: Tone
  mode: CallMode
  absences: readonly Absence[]
  on: QueueHandlers
  /** Tells whether the confirmation was stored. */
  onConfirm: (item: AppointmentItem) => Promise<boolean>
}

/** One client of the walk: who he is, what to say, and what came of it. */
export function CallCard({ item, tone, mode, absences, on, onConfirm }: Props) {
  const { t } = useText('secretariat')
  // Called without a section, this one takes full keys. The absence text needs it, as its key lies
  // outside 'secretariat'.
  const { t: say } = useText()
  // Null for renewals, new leads and private entries, and also once the item is gone from its
  // list. The absence warning, the notes and the buttons for confirming and moving all hang on it,
  // so they disappear together and nobody confirms an appointment that no longer waits.
  const meeting = isClientMeeting(item) && !mode.isGone ? item : null
  // Looked up for the day of the meeting, not for today: an adviser who is away now but back by
  // then causes no warning.
  const absence = meeting && findAbsenceOn(absences, meeting.bossEmail, meeting.date)

  async function confirm(confirmed: AppointmentItem) {
    // Only a stored confirmation leads on. On `false` the card stays with the same client, so the
    // button can be pressed again.
    if (await onConfirm(confirmed)) mode.next()
  }

  // When the item is gone, a warning replaces the script, but calling, asking and skipping stay
  // possible. Without a phone number the call button gives way to a red banner. Confirming is
  // offered only while `isAhead` holds at the time of drawing; a meeting that has passed can still
  // be edited.
  return (
    <Card
      title={`${t('callMode')} · ${mode.position} / ${mode.total}`}
      actions={
        <Button size="sm" variant="ghost" onClick={mode.stop}>
          {t('exit')}
        </Button>
      }
    >
      <ItemBadges item={item} tone={tone} />
      <h3 className="mt-2 text-xl font-semibold wrap-anywhere">{item.leadName}</h3>
      <p className="text-muted">
        <CallMatter item={item} />
      </p>
      {mode.isGone ? (
        <Banner tone="warning" className="mt-3">
          {t('callGone')}
        </Banner>
      ) : (
        <div className="mt-3 rounded-md bg-accent-soft p-3">
          <p className="caption mb-1">{t('script')}</p>
          <CallScript item={item} />
        </div>
      )}
      {absence && (
        <Banner tone="warning" className="mt-3">
          {say('sek.InboundPanel.nieobecny', {
            kto: item.bossName,
            rodzaj: translateStoredValue(absence.kind, { male: true }),
            do: absence.to,
          })}
        </Banner>
      )}
      {meeting?.notes && <q className="mt-2 block text-sm text-soft">{meeting.notes}</q>}
      {item.lastNote && (
        <p className="mt-2 line-clamp-2 text-sm text-muted">
          {withColon(t('lastContact'))} {item.lastNote}
        </p>
      )}
      <div className="mt-4 flex flex-wrap items-center gap-2">
        {item.leadPhone && (
          <Button variant="primary" size="lg" icon={Phone} onClick={() => on.onCall(item)}>
            {t('call')} <span className="num">{formatPhone(item.leadPhone)}</span>
          </Button>
        )}
        <QueueActions inCard item={item} on={on} />
      </div>
      {!item.leadPhone && (
        <Banner tone="danger" className="mt-2">
          {t('noPhone')}
        </Banner>
      )}
      {hasAi && isAiFunctionEnabled('notatki') && <p className="caption mt-3">{t('pilotHint')}</p>}
      <div className="mt-4 flex flex-wrap gap-2 border-t pt-3">
        {meeting && (
          <>
            {isAhead(meeting, warsawTermIn(0)) && (
              <Button icon={Check} onClick={() => confirm(meeting)}>
                {t('quickConfirm')}
              </Button>
            )}
            <Button icon={CalendarClock} onClick={() => on.onEditMeeting(meeting)}>
              {t('editMeeting')}
            </Button>
          </>
        )}
        <Button icon={MessageCircleQuestion} onClick={() => on.onAsk(item)}>
          {t('otherQuestion')}
        </Button>
        <Button icon={SkipForward} className="ml-auto" onClick={mode.next}>
          {t('skip')}
        </Button>
      </div>
    </Card>
  )
}

/**
 * The line under the name. It differs from `itemDetail` for a new lead, where it gives the date
 * since when he has been waiting, and for an appointment, where it adds the day and the hour.
 */
function CallMatter({ item }: { item: SecretariatQueueItem }) {
  const { t } = useText()
  if (item.kind === 'renewal') return renewalDetail(item, t)
  if (item.kind === 'newLead') {
    return withSource(`${t('secretariat.newLeadSince')} ${item.date}`, item, t)
  }
  // Only appointments get this far, and they alone are read for a `time`. A meeting on 2026-03-02
  // at 10:00 ends in "· 2026-03-02 10:00".
  return [itemDetail(item, t), `${item.date} ${item.time}`].join(' · ')
}
