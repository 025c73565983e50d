import { CircleCheck, Clock, Star } from 'lucide-react'
import type { ReactNode } from 'react'
import { translateMask } from '@/core/leads/maskLead'
import { withColon } from '@/core/texts/text'
import { EndingButtons } from './EndingButtons'
import { NothingToday } from './NothingToday'
import { type ActionsFor, type DayItemActions, dayItemKey, noteOf } from '@/core/time/dayItems'
import { formatLongDay } from '@/core/time/formatDates'
import { dateFormat } from '@/core/texts/intlFormats'
import { languageOf } from '@/core/texts/languages'
import type { CalendarItem, DayPlan } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import { agencyLogoUrl } from '@/core/settings'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dialog } from '@/ui/Dialog'
import { Dot } from '@/ui/Dot'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { LogoMark } from '@/ui/LogoMark'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'

const clockTime = dateFormat({ hour: '2-digit', minute: '2-digit' })
const goldenAtFirst = 8

interface Props {
  plan: DayPlan
  actionsFor: ActionsFor
  goldenLeads: readonly Lead[]
  agentName?: string
  /** In words, the urgent questions that wait for his answer and the deadlines that are due. */
  urgent?: string
  onDismiss: () => void
}

/** Greets the person once a day. Only starting the day closes it, or opening one of its items. */
export function MorningBriefing({ plan, actionsFor, goldenLeads, agentName, urgent, onDismiss }: Props) {
  const { t } = useText('briefing')
  const { overdue, today } = plan
  const hasBoth = overdue.length > 0 && today.length > 0
  const name = agentName?.trim().split(' ')[0] || t('partner')

  function open(item: CalendarItem) {
    const { onEdit, onOpen } = actionsFor(item)
    const show = onEdit ?? onOpen
    show?.()
    onDismiss()
  }

  return (
    <Dialog
      size="lg"
      title={<Masthead />}
      actions={<DayAndTime />}
      footerStart={<span className="caption narrow:text-center">KELVO COMMAND • {t('yourPartner')}</span>}
      footer={
        <Button size="lg" variant="primary" onClick={onDismiss}>
          {t('letsGo')}
        </Button>
      }
    >
      <section className="rounded-lg bg-fill p-4">
        <h3 className="caption">
          {withColon(t('tacticalStatus'))} {name}
        </h3>
        <p className="mt-1 text-md font-medium">
          {overdue.length > 0
            ? t('greetingOverdue', { name, count: overdue.length })
            : (urgent ?? t('greetingClear', { name }))}
        </p>
        {overdue.length > 0 && urgent && <p className="mt-1">{urgent}</p>}
        <ul className="mt-3 flex flex-wrap items-center gap-1.5 empty:hidden">
          <InPortions items={goldenLeads} portion={goldenAtFirst}>
            {(lead) => (
              <li key={lead.id} className="flex max-w-full">
                <Badge tone="warning" icon={Star}>
                  {lead.name} ({lead.leadScore}/10)
                </Badge>
              </li>
            )}
          </InPortions>
        </ul>
      </section>

      {overdue.length + today.length === 0 ? (
        !urgent && <EmptyState icon={CircleCheck} title={t('allClear')} text={t('noPendingTasks')} />
      ) : (
        <div className={classes('grid gap-x-6 gap-y-4', hasBoth && 'md:grid-cols-2')}>
          <Column title={t('requireAction')} items={overdue}>
            {(item) => <OverdueItem key={dayItemKey(item)} item={item} {...actionsFor(item)} />}
          </Column>
          <Column title={t('todayPlan')} items={today} empty={<NothingToday />}>
            {(item) => <TodayItem key={dayItemKey(item)} item={item} onOpen={() => open(item)} />}
          </Column>
        </div>
      )}
    </Dialog>
  )
}

function Masthead() {
  const { t } = useText('briefing')
  return (
    <span className="flex items-center gap-3">
      {agencyLogoUrl ? <img src={agencyLogoUrl} alt="KELVO" className="h-9 max-w-32" /> : <LogoMark size={36} />}
      <span>
        KELVO <span className="text-accent-text">COMMAND</span>
        <span className="caption flex items-center gap-1.5 font-normal tracking-normal">
          <Dot tone="success" />
          {t('operationalPartnerActive')}
        </span>
      </span>
    </span>
  )
}

function DayAndTime() {
  const { t, language } = useText('briefing')
  const { locale } = languageOf(language)
  const now = useNow()
  return (
    <div className="pr-2 text-right narrow:hidden">
      <p className="text-sm text-soft">
        {formatLongDay(now, language)}{' '}
        <b className="num ml-1 font-semibold text-text">{clockTime(locale).format(now)}</b>
      </p>
      <p className="caption">{t('morningBriefing')}</p>
    </div>
  )
}

interface ColumnProps {
  title: string
  items: readonly CalendarItem[]
  empty?: ReactNode
  children: (item: CalendarItem) => ReactNode
}

/** An empty one takes a line above the other, where nobody has to scroll for it. */
function Column({ title, items, empty, children }: ColumnProps) {
  const isEmpty = items.length === 0
  return (
    <section className={classes('min-w-0', isEmpty && 'order-first')}>
      <h3 className="mb-2 font-semibold">
        {title} ({items.length})
      </h3>
      {isEmpty && empty}
      <ul aria-label={title} className="flex flex-col gap-2">
        <InPortions items={items}>{children}</InPortions>
      </ul>
    </section>
  )
}

function OverdueItem({ item, onDone, onRetry }: DayItemActions & { item: CalendarItem }) {
  const { t } = useText()
  return (
    <li aria-label={translateMask(item.leadName)} className="panel px-3 py-2.5">
      <p className="caption num flex items-center justify-between gap-2">
        {item.date} • {item.time}
        <Badge tone="danger">{t('tasks.overdue')}</Badge>
      </p>
      <p className="truncate font-semibold">{translateMask(item.leadName)}</p>
      <p className="line-clamp-2 text-sm wrap-break-word text-muted">{noteOf(item) || t('tasks.noNote')}</p>
      <EndingButtons onDone={onDone} onRetry={onRetry} className="mt-2" />
    </li>
  )
}

function TodayItem({ item, onOpen }: { item: CalendarItem; onOpen: () => void }) {
  const { t } = useText()
  return (
    <li>
      <button
        type="button"
        className="panel w-full px-3 py-2.5 text-left transition-colors hover:bg-fill"
        onClick={onOpen}
      >
        <span className="caption num flex items-center gap-1.5">
          <Clock size={12} />
          {item.time || t('dashboard.allDay')}
        </span>
        <span className="block truncate font-semibold">{translateMask(item.leadName)}</span>
        <span className="block truncate text-sm text-muted">{noteOf(item) || t('briefing.scheduledMeeting')}</span>
      </button>
    </li>
  )
}
