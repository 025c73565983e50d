import { viewIds } from '@/core/views'
import { Badge } from '@/ui/Badge'
import { Count } from '@/ui/Count'
import { Dot } from '@/ui/Dot'
import { useText } from '@/ui/useText'
import type { MenuEntry } from './menuEntries'
import { MenuRow } from './MenuRow'

interface Props {
  entry: MenuEntry
  active: boolean
  folded: boolean
  badge?: number
  onChoose: (id: string) => void
}

export function SidebarItem({ entry, active, folded, badge = 0, onChoose }: Props) {
  const { t } = useText()
  const label = t(entry.labelKey)
  const tone = active ? 'accent' : entry.urgent ? 'danger' : 'neutral'
  const isView = viewIds.some((id) => id === entry.id)
  const remarks = [entry.beta && t('nav.beta'), badge > 0 && badge].filter(Boolean)

  return (
    <MenuRow
      id={entry.id}
      icon={entry.icon}
      label={[label, ...remarks.map((remark) => `(${remark})`)].join(' ')}
      folded={folded}
      aria-current={active ? 'page' : undefined}
      // The screen asks before what is being said on it is lost, and else ends it.
      data-zostaw-mikrofon={isView || undefined}
      onClick={() => onChoose(entry.id)}
      mark={
        entry.beckons ? (
          <Dot tone="accent" className="absolute -top-0.5 -right-0.5 size-1.5! animate-pulse" />
        ) : (
          folded && <Count value={badge} tone={tone} max={99} className="absolute -top-2 left-3" />
        )
      }
    >
      <span className="min-w-0 flex-1 py-1 leading-tight wrap-break-word">
        {label}
        {entry.captionKey && <span className="block text-2xs font-normal text-muted">{t(entry.captionKey)}</span>}
      </span>
      {entry.beta && <Badge tone="accent">{t('nav.beta')}</Badge>}
      <Count value={badge} tone={tone} max={999} />
    </MenuRow>
  )
}
