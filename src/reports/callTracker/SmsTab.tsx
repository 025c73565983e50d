import { ArrowUp, Check, MessageSquare, Phone } from 'lucide-react'
import { useState } from 'react'
import type { LoadedLead } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { dataGodzinaPl } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { IconTile } from '@/ui/IconTile'
import { InPortions } from '@/ui/InPortions'
import { ListRow } from '@/ui/ListRow'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useQuotes, useText } from '@/ui/useText'
import { procentZaokraglony } from '../statistics'
import { type SentSms, type SmsEffect, smsStatsOf, smsText } from './smsFigures'

export interface TrackedSms {
  sms: SentSms<LoadedLead>
  effect: SmsEffect | null
}

interface Props {
  items: readonly TrackedSms[]
  displayName: (lead: LoadedLead) => string
  isHidden: (lead: LoadedLead) => boolean
  navigateToLead?: (leadId: string) => void
}

/** The messages to clients, and whether anything came of them. */
export function SmsTab({ items, displayName, isHidden, navigateToLead }: Props) {
  const { t } = useText()
  const [openId, setOpenId] = useState<string | null>(null)
  if (items.length === 0) {
    return (
      <EmptyState
        className="panel"
        icon={MessageSquare}
        title={t('callTracker.noSms')}
        text={t('callTracker.noSmsHint')}
      />
    )
  }

  const stats = smsStatsOf(items)
  const byLead = new Map<LoadedLead, TrackedSms[]>()
  for (const item of items) byLead.set(item.sms.lead, [...(byLead.get(item.sms.lead) ?? []), item])

  return (
    <div className="flex flex-col gap-3">
      <StatGroup>
        <StatTile
          label={t('callTracker.smsSentTotal')}
          value={stats.total}
          note={`${t('callTracker.smsSentTo')} ${stats.uniqueLeads} ${t('lead.clients')}`}
        />
        <StatTile
          label={t('callTracker.effectiveness')}
          value={`${stats.skutecznosc}%`}
          tone={stats.skutecznosc >= 40 ? 'success' : 'warning'}
          note={`${stats.zEfektem} ${t('callTracker.withResult')}`}
        />
        <StatTile label={t('callTracker.callbackRate')} value={stats.odebrania} note={t('callTracker.within48h')} />
        <StatTile label={t('callTracker.statusUpgrade')} value={stats.statusy} note={t('callTracker.afterSms')} />
      </StatGroup>
      <ul className="panel overflow-clip [&>li:has(>button)]:p-3">
        <InPortions items={[...byLead]}>
          {([lead, messages]) => {
            const count = messages.filter(({ effect }) => effect).length
            const isOpen = lead.id === openId
            return (
              <li key={lead.id}>
                <ListRow
                  leading={<IconTile icon={MessageSquare} tone="info" />}
                  title={displayName(lead)}
                  text={`${messages.length} SMS · ${procentZaokraglony(count, messages.length)}% ${t('callTracker.effectiveness')}`}
                  open={isOpen}
                  onClick={() => setOpenId(isOpen ? null : lead.id)}
                  details={
                    <div className="grid gap-2 p-4">
                      {messages.map((message) => (
                        <Message key={message.sms.id} message={message} isHidden={isHidden(lead)} />
                      ))}
                      {navigateToLead && (
                        <div>
                          <Button onClick={() => navigateToLead(lead.id)}>{t('kanban.openCard')}</Button>
                        </div>
                      )}
                    </div>
                  }
                >
                  {count > 0 ? (
                    <Badge tone="success" icon={Check}>{`${count} ${t('callTracker.withResult')}`}</Badge>
                  ) : (
                    <Badge>{t('callTracker.noReaction')}</Badge>
                  )}
                </ListRow>
              </li>
            )
          }}
        </InPortions>
      </ul>
    </div>
  )
}

function Message({ message: { sms, effect }, isHidden }: { message: TrackedSms; isHidden: boolean }) {
  const { t } = useText()
  const quoted = useQuotes()
  return (
    <div className="border-b pb-2 last-of-type:border-b-0">
      <p className="text-sm wrap-anywhere">
        {isHidden ? <i className="text-muted">{t('callTracker.hiddenText')}</i> : quoted(smsText(sms.content))}
      </p>
      <p className="mt-1 flex flex-wrap items-center gap-2">
        <span className="caption num">{dataGodzinaPl(sms.ms)}</span>
        {effect?.answered && (
          <Badge tone="success" icon={Phone}>
            {t('callTracker.calledBack')}
          </Badge>
        )}
        {effect?.rose && (
          <Badge
            tone="info"
            icon={ArrowUp}
          >{`${withColon(t('common.status'))} ${effect.before} → ${effect.after}`}</Badge>
        )}
        {!effect && <Badge>{t('callTracker.noReaction')}</Badge>}
      </p>
    </div>
  )
}
