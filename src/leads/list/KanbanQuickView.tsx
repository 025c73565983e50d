/*
 * Shows a lead picked on the board in a dialog: ways to reach the client, the premium, the next
 * meeting and the last note. It works with whatever is at hand, starting from the list's copy of
 * the lead and using the whole history once that is passed in. Actions that lead elsewhere close
 * the dialog first, while mail links and copying leave it open. For a masked lead the icon becomes
 * a lock and the edit button is not offered.
 */
import { Building2, Lock, Mail, MessageSquare, Pencil, Phone, User } from 'lucide-react'
import { translateMask } from '@/core/leads/maskLead'
import { formatLongDay } from '@/core/time/formatDates'
import { lastMeaningfulNote } from '@/core/leads/leadHistory'
import { meetingTimestamp, nextOpenMeeting } from '@/core/leads/leadMeetings'
import { mailtoLink } from '@/core/texts/links'
import type { HistoryEntry, LoadedLead } from '@/core/records/lead'
import { renderSafe } from '@/core/texts/textTools'
import { Button } from '@/ui/Button'
import { CopyButton } from '@/ui/CopyButton'
import { Dialog } from '@/ui/Dialog'
import { Fact } from '@/ui/Fact'
import { LinkButton } from '@/ui/LinkButton'
import { useQuotes, useText } from '@/ui/useText'
import { type BoardActions, contactWays, premiumText } from './funnel'

interface Props {
  lead: LoadedLead
  /** Missing until the whole record has come: the list's copy carries only the last entry. */
  history: HistoryEntry[] | undefined
  actions: BoardActions
  onClose: () => void
}

export function KanbanQuickView({ lead, history, actions, onClose }: Props) {
  const { t } = useText()
  const quoted = useQuotes()
  // Editing is optional. Held in a constant, the function keeps its checked type inside the later
  // click callback, so the test for its presence still counts there.
  const { openLeadEdit } = actions
  const { canCall, canMail } = contactWays(lead)
  // The default covers a missing address, so the mail link and the copy button get a string.
  const { email = '', lastHistoryEntry } = lead
  const kind = lead.clientType === 'Instytucja' ? Building2 : User
  // Until the history comes, the single last entry stands in for it as a list of one; without
  // either, undefined is passed. Because of `??`, a history that has come but is empty is used as
  // it is and does not fall back to the last entry.
  const lastNote = lastMeaningfulNote(history ?? (lastHistoryEntry && [lastHistoryEntry]), '')
  // Builds a click handler that closes the dialog and then runs the action with the lead, not with
  // the click event. The closing comes first, so `onClose` cannot undo what the action has just
  // opened. Actions that want an id pick it out of the lead, as editing does.
  const leaveFor = (action: (lead: LoadedLead) => unknown) => () => {
    onClose()
    action(lead)
  }

  return (
    <Dialog
      icon={lead.isMaskedByRodo ? Lock : kind}
      title={renderSafe(translateMask(lead.name))}
      subtitle={translateMask(lead.clientIdentity) || lead.company || t('kanban.noAssociation')}
      onClose={onClose}
      footerStart={
        openLeadEdit &&
        !lead.isMaskedByRodo && (
          <Button size="lg" icon={Pencil} onClick={leaveFor(({ id }) => openLeadEdit(id))}>
            {t('leadCard.editClient')}
          </Button>
        )
      }
      footer={
        <Button size="lg" variant="primary" onClick={leaveFor(({ id }) => actions.openInList(id))}>
          {t('kanban.openCard')}
        </Button>
      }
    >
      <div className="grid grid-cols-3 gap-2">
        <Button size="lg" icon={Phone} disabled={!canCall} onClick={leaveFor(actions.handleInitiateCall)}>
          {t('kanban.callButton')}
        </Button>
        <Button size="lg" icon={MessageSquare} disabled={!canCall} onClick={leaveFor(actions.handleInitiateSms)}>
          {t('kanban.smsButton')}
        </Button>
        {canMail ? (
          <LinkButton size="lg" icon={Mail} href={mailtoLink(email)}>
            {t('kanban.email')}
          </LinkButton>
        ) : (
          <Button size="lg" icon={Mail} disabled>
            {t('kanban.email')}
          </Button>
        )}
      </div>
      <Fact
        label={t('kanban.email')}
        actions={canMail && <CopyButton size="sm" text={email} label={t('kanban.copy')} />}
      >
        {canMail ? (
          <a className="link" href={mailtoLink(email)} title={t('kanban.writeMessage')}>
            {email}
          </a>
        ) : (
          email || t('kanban.noEmail')
        )}
      </Fact>
      <div className="grid grid-cols-2 gap-4">
        <Fact label={t('kanban.potential')}>{premiumText(lead, t) || '---'}</Fact>
        <Fact label={t('kanban.nextStep')}>
          <NextStep lead={lead} />
        </Fact>
      </div>
      <Fact label={t('kanban.lastNote')}>{quoted(lastNote || t('kanban.noHistory'))}</Fact>
    </Dialog>
  )
}

/**
 * Gives the long date, followed by the hour if the meeting has one: the day, a comma, the word for
 * "at" and then, say, 14:30.
 */
function NextStep({ lead }: Pick<Props, 'lead'>) {
  const { t } = useText('kanban')
  const meeting = nextOpenMeeting(lead)
  const due = meetingTimestamp(meeting)
  // A missing meeting and a date that cannot be used both end here, so the formatter below gets a
  // finite number.
  if (!Number.isFinite(due)) return <span className="text-danger-text">{t('noDateWarning')}</span>
  const day = formatLongDay(due)
  return meeting?.time ? `${day}, ${t('timeAt')} ${meeting.time}` : day
}
