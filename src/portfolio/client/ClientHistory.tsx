import { CircleDot, Mail, MessageSquare, Phone } from 'lucide-react'
import type { HistoryEntry } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { formatDateTime } from '@/core/time/formatDates'
import { EntryText } from '@/leads/card/history/EntryText'
import { OriginalWords } from '@/leads/card/history/OriginalWords'
import { Card } from '@/ui/Card'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'

/** The first kind that fits an entry's type or words. */
const kinds = [
  { type: 'call', words: /telefon/i, icon: Phone, tone: 'success' },
  { type: 'email', words: /mail|sms/i, icon: Mail, tone: 'info' },
  { type: 'status', words: /status/i, icon: CircleDot, tone: 'teal' },
] as const
const otherKind = { icon: MessageSquare, tone: 'neutral' } as const

export function ClientHistory({ entries }: { entries: readonly HistoryEntry[] }) {
  const { t } = useText()

  return (
    <Card title={t('portfolio.historyTitle')}>
      {entries.length === 0 ? (
        <p className="text-sm text-muted">{t('portfolio.noHistory')}</p>
      ) : (
        <ol tabIndex={0} className="max-h-96 space-y-3 overflow-y-auto pr-1">
          {entries.toReversed().map((entry, place) => (
            <Entry key={entry.id || place} entry={entry} />
          ))}
        </ol>
      )}
    </Card>
  )
}

function Entry({ entry }: { entry: HistoryEntry }) {
  const { type, date, content, user } = entry
  const { t } = useText()
  const { icon, tone } = kinds.find((kind) => kind.type === type || kind.words.test(content)) ?? otherKind

  return (
    <li className="flex gap-3">
      <IconTile round icon={icon} tone={tone} />
      <div className="min-w-0 flex-1">
        <p className="caption flex flex-wrap justify-between gap-x-3">
          <time className="num">{formatDateTime(date)}</time>
          <span>
            {withColon(t('portfolio.authorLabel'))} {user?.split('@')[0] || t('sek.PortfolioView.system')}
          </span>
        </p>
        <EntryText text={content} className={type === 'status' && 'italic'} />
        <OriginalWords entry={entry} />
      </div>
    </li>
  )
}
