import { BadgeCheck, CalendarDays, CircleDot, Mail, Pencil, Phone, Trash2 } from 'lucide-react'
import { translateMask } from '@/core/leads/maskLead'
import { formatDateTime } from '@/core/time/formatDates'
import { statusLabel } from '@/core/leads/leadVocabulary'
import { getFirstName } from '@/core/people/people'
import type { HistoryEntry } from '@/core/records/lead'
import { renderSafe } from '@/core/texts/textTools'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { IconTile } from '@/ui/IconTile'
import { StatusBadge } from '@/ui/StatusBadge'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import type { CardActions } from '../cardProps'
import { shownOnHover } from '../shownOnHover'
import { EntryText } from './EntryText'
import { OriginalWords } from './OriginalWords'
import { type EntryKind, entryKind, readStatusChange, restoredEntryText } from './timelineEntries'

const kindLooks: Record<EntryKind, { icon: Icon; tone: Tone }> = {
  call: { icon: Phone, tone: 'success' },
  mail: { icon: Mail, tone: 'info' },
  meeting: { icon: CalendarDays, tone: 'warning' },
  sale: { icon: BadgeCheck, tone: 'success' },
  other: { icon: CircleDot, tone: 'neutral' },
}

interface Props {
  entry: HistoryEntry
  leadId: string
  author: string
  /** Without them the entry can only be read. */
  actions?: Pick<CardActions, 'openHistoryEdit' | 'handleDeleteHistoryItem'>
}

export function HistoryEntryRow({ entry, leadId, author, actions }: Props) {
  const { t } = useText()
  const content = renderSafe(entry.content)
  const isStatus = entry.type === 'status'
  const change = isStatus ? readStatusChange(content) : null
  const isRestore = isStatus && content.toUpperCase().includes(restoredEntryText)
  const text = isRestore ? t('app.historyRestoredFromArchive') : (change?.comment ?? translateMask(content))
  const byline = `${t('app.author')} ${getFirstName(author)}`

  return (
    <li className="group/item relative flex gap-3 pb-4 before:absolute before:top-7.5 before:bottom-1 before:left-3.25 before:w-px before:bg-line-strong last:pb-0 last:before:hidden">
      <IconTile round {...kindLooks[entryKind(entry)]} />
      <div className="min-w-0 flex-1">
        <div className="flex items-start">
          <p className="caption flex min-h-6.5 min-w-0 flex-1 flex-wrap items-center gap-x-2">
            <time className="num">{formatDateTime(entry.date)}</time>
            {isStatus && (
              <StatusBadge
                status={change?.looksLike ?? entry.type}
                label={change ? statusLabel(change.status, t) : t('app.historyStatusFallback')}
              />
            )}
            <span className="max-w-full truncate @2xl/area:hidden">{byline}</span>
          </p>
          {actions && (
            <div className={classes('-my-px flex touch:-my-2.25 narrow:-mr-2 @2xl/area:mr-1.5', shownOnHover)}>
              <IconButton
                size="sm"
                idle
                label={t('leadCard.editEntry')}
                icon={Pencil}
                onClick={() => actions.openHistoryEdit(leadId, entry.id, entry.content ?? '')}
              />
              <IconButton
                size="sm"
                idle
                label={t('leadCard.deleteEntry')}
                icon={Trash2}
                onClick={() => actions.handleDeleteHistoryItem(leadId, entry.id)}
              />
            </div>
          )}
          <p className="caption max-w-1/3 truncate leading-6.5 narrow:hidden">{byline}</p>
        </div>
        {text && <EntryText text={text} />}
        <OriginalWords entry={entry} />
      </div>
    </li>
  )
}
