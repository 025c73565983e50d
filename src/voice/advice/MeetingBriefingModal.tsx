/*
 * Shows one calendar item's briefing in a dialog: title, icon and main button follow the kind of
 * event, a line under them says when and with whom, and the body depends on how far the advice has
 * come. Waiting text, failure and answer go through AdviceState, and the summary card and sections
 * are built from the answer it hands back. No state is held here: the caller owns the advice and
 * the expanded flag and gets every click through a callback.
 */
import {
  Brain,
  CalendarDays,
  ChevronDown,
  ChevronUp,
  Clock,
  FileText,
  PenLine,
  Phone,
  RefreshCw,
  UserRound,
} from 'lucide-react'
import { formatLongDay } from '@/core/time/formatDates'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import { parsujDate } from '@/core/time/readTimes'
import type { CalendarItem } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import type { Icon } from '@/ui/icon'
import { LoadFailed } from '@/ui/LoadFailed'
import { useText } from '@/ui/useText'
import { AdviceState } from './AdviceState'
import type { Advice } from './askTrainer'
import { BriefingSection } from './BriefingSection'
import { briefingSections } from './briefingSections'
import { BriefingSummaryCard } from './BriefingSummaryCard'
import { type EventKind, eventKindOf } from './briefingFacts'
import type { MeetingBriefing } from './generateMeetingBriefing'

/**
 * Texts are kept as keys, since `t` exists only inside a component. The Record type makes a new
 * EventKind fail to compile until it has a row here.
 */
const kinds: Record<EventKind, { icon: Icon; labelKey: string; closeKey: string }> = {
  phone: { icon: Phone, labelKey: 'meetingBriefing.labelPhone', closeKey: 'meetingBriefing.ctaPhone' },
  meeting: { icon: Brain, labelKey: 'meetingBriefing.labelMeeting', closeKey: 'meetingBriefing.ctaMeeting' },
  signing: { icon: PenLine, labelKey: 'meetingBriefing.labelSigning', closeKey: 'meetingBriefing.ctaSigning' },
  offer: { icon: FileText, labelKey: 'meetingBriefing.labelOffer', closeKey: 'meetingBriefing.ctaOffer' },
}

interface Props {
  meeting: CalendarItem
  lead: Pick<Lead, 'name'>
  /** Null while the briefing is being made. */
  advice: Advice<MeetingBriefing> | null
  /**
   * Owned by the caller, so whether the sections stay open after a new answer is decided there.
   */
  isExpanded: boolean
  /**
   * Receives the wanted state, not the current one: a click while expanded sends false.
   */
  onExpand: (isExpanded: boolean) => void
  /**
   * Its button needs an answer on screen, so the footer offers no refresh while waiting, after a
   * failure or beside a notice.
   */
  onRegenerate: () => void
  onClose: () => void
}

export function MeetingBriefingModal({ meeting, lead, advice, isExpanded, onExpand, onRegenerate, onClose }: Props) {
  const { t } = useText()
  // The answer's own kind wins, because its sections were chosen by that kind. Before an answer,
  // or without one, the topic decides, so the title and the closing button are right from the
  // first render.
  const { icon, labelKey, closeKey } = kinds[advice?.answer?._eventType ?? eventKindOf(meeting.topic)]

  return (
    <Dialog
      title={t(labelKey)}
      subtitle={t('meetingBriefing.footer')}
      icon={icon}
      onClose={onClose}
      footer={
        <>
          {advice?.answer && (
            <Button size="lg" variant="ghost" icon={RefreshCw} onClick={onRegenerate}>
              {t('meetingBriefing.refresh')}
            </Button>
          )}
          <Button size="lg" variant="primary" onClick={onClose}>
            {t(closeKey)}
          </Button>
        </>
      }
    >
      <MeetingLine meeting={meeting} lead={lead} />
      <AdviceState
        advice={advice}
        waitingTitle={t('meetingBriefing.analyzing')}
        waitingText={t('meetingBriefing.analyzingWait')}
        failure={<LoadFailed title={t('meetingBriefing.errorMain')} text={t('meetingBriefing.errorSub')} />}
      >
        {(briefing) => (
          <>
            <BriefingSummaryCard briefing={briefing} />
            <Button
              block
              iconEnd={isExpanded ? ChevronUp : ChevronDown}
              aria-expanded={isExpanded}
              onClick={() => onExpand(!isExpanded)}
            >
              {isExpanded ? t('meetingBriefing.collapse') : t('meetingBriefing.expand')}
            </Button>
            {isExpanded && briefingSections(briefing).map((part) => <BriefingSection key={part.field} {...part} />)}
          </>
        )}
      </AdviceState>
    </Dialog>
  )
}

function MeetingLine({ meeting, lead }: Pick<Props, 'meeting' | 'lead'>) {
  // Null leaves the date out of the line. An empty time or name still takes its place, as '--:--'
  // or '–'.
  const day = parsujDate(meeting.date)
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-1.5 text-sm *:flex *:items-center *:gap-1.5">
      <span className="num font-medium">
        <Clock size={14} className="text-muted" />
        {meeting.time || '--:--'}
      </span>
      <span className="font-medium wrap-anywhere">
        <UserRound size={14} className="text-muted" />
        {lead.name || '–'}
      </span>
      {day !== null && (
        <span className="text-muted">
          <CalendarDays size={14} />
          {formatLongDay(day)}
        </span>
      )}
      {meeting.topic && <Badge>{meetingTypeLabel(meeting.topic)}</Badge>}
    </div>
  )
}
