/*
 * Draws one lead as a board card: a colour strip for the agent, the name, a line for company or
 * person, the date of the next open meeting and the premium. It keeps no state of its own; what it
 * shows is worked out on each render from the lead and from `now`, which the parent passes in. The
 * date steers most of the look, since being overdue changes the ring, adds a badge and takes away
 * the star. Presses in the action strip go straight to the shared board actions with this lead or
 * its id.
 */
import { Building2, MessageSquare, Phone, Star, User } from 'lucide-react'
import type { ComponentProps } from 'react'
import { dateFormat } from '@/core/texts/intlFormats'
import { meetingTimestamp, nextOpenMeeting } from '@/core/leads/leadMeetings'
import { translateMask } from '@/core/leads/maskLead'
import { getAgentColor } from '@/core/people/people'
import { readMoney } from '@/core/amounts/readAmounts'
import type { LoadedLead } from '@/core/records/lead'
import { intlLocale } from '@/core/texts/text'
import { renderSafe } from '@/core/texts/textTools'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { type BoardActions, contactWays, premiumText } from './funnel'

/**
 * The comparison below is strict: an amount of exactly 50,000 gets no star, 50,001 does.
 */
const starFrom = 50_000
/**
 * Takes a locale and gives the formatter for it, so the language is settled at render and not when
 * the module loads.
 */
const shortDay = dateFormat({ day: 'numeric', month: 'short' })

interface Props extends ComponentProps<'article'> {
  lead: LoadedLead
  actions: BoardActions
  now: Date
}

/**
 * The remaining article props are spread after `aria-label`, so a caller can replace the label.
 * `className` is taken out first and merged, otherwise it would wipe out the card's own classes.
 */
export function KanbanCard({ lead, actions, now, className, ...card }: Props) {
  const { t } = useText()
  const name = translateMask(lead.name)
  const isCompany = lead.clientType === 'Instytucja'
  const Kind = isCompany ? Building2 : User
  // An amount that cannot be read counts as 0, which is below the star's threshold.
  const amount = readMoney(lead.amount) ?? 0
  const premium = premiumText(lead, t)
  const due = meetingTimestamp(nextOpenMeeting(lead))
  // A `due` of NaN or Infinity is never less than the present, so a card without a usable date
  // gets the badge for a missing date but no overdue ring. With a meeting an hour ago the card
  // turns red and loses its star, even at 80,000.
  const isOverdue = due < now.getTime()

  return (
    <article
      aria-label={name}
      {...card}
      className={classes(
        'group relative cursor-grab overflow-hidden rounded-lg bg-surface py-2.25 pr-2.5 pl-3.25 select-none [-webkit-touch-callout:none]',
        isOverdue ? 'ring-[1.5px] ring-danger' : 'ring-1 ring-line',
        className,
      )}
    >
      <span className="absolute inset-y-0 left-0 w-0.75" style={{ background: getAgentColor(lead.agentEmail) }} />
      <div className="flex items-center gap-1.5">
        <Kind size={14} className="flex-none text-muted" />
        <strong title={name} className="flex-1 truncate text-sm font-semibold">
          {renderSafe(name)}
        </strong>
        {amount > starFrom && !isOverdue && <Star size={14} className="flex-none fill-meeting-dot text-warning-text" />}
      </div>
      <p className="caption truncate">
        {translateMask(lead.clientIdentity) ||
          lead.company ||
          t(isCompany ? 'sek.KanbanView.firma' : 'sek.KanbanView.osoba')}
      </p>
      {isOverdue && <Badge tone="danger">{t('kanban.overdue')}</Badge>}
      <div className="mt-2 flex min-h-4.5 flex-wrap items-center justify-between gap-x-1.5 gap-y-1 text-xs whitespace-nowrap">
        {Number.isFinite(due) ? (
          <span className={classes('font-medium', isOverdue ? 'text-danger-text' : 'text-success-text')}>
            {shortDay(intlLocale()).format(due)}
          </span>
        ) : (
          <Badge tone="danger">{t('kanban.noDate')}</Badge>
        )}
        {premium && <b className="num ml-auto truncate font-semibold">{premium}</b>}
      </div>
      <CardActions lead={lead} actions={actions} />
    </article>
  )
}

/**
 * They cover the card's foot while it is pointed at, and while the focus is there: hiding it would lose it. A finger
 * finds them in the quick view.
 */
function CardActions({ lead, actions }: Pick<Props, 'lead' | 'actions'>) {
  // The strip reacts to the `group` class on the card's article, so it stays hidden outside such a
  // parent. It is placed absolutely and adds no height, which keeps the card the same size when it
  // appears. Call and message buttons are left out, not disabled, where `contactWays` rules out a
  // call.
  const { t } = useText()
  return (
    <div className="invisible absolute right-0 bottom-0 left-0.75 flex items-center gap-1 border-t bg-surface px-1 py-0.5 group-focus-within:visible group-hover:visible">
      {contactWays(lead).canCall && (
        <>
          <IconButton
            size="sm"
            icon={Phone}
            label={t('kanban.callButton')}
            onClick={() => actions.handleInitiateCall(lead)}
          />
          <IconButton
            size="sm"
            icon={MessageSquare}
            label={t('kanban.smsButton')}
            onClick={() => actions.handleInitiateSms(lead)}
          />
        </>
      )}
      {lead.isMaskedByRodo && <Badge className="ml-1">{t('sek.KanbanView.rodo')}</Badge>}
      <Button size="sm" variant="ghost" className="ml-auto" onClick={() => actions.openInList(lead.id)}>
        {t('kanban.cardButton')}
      </Button>
    </div>
  )
}
