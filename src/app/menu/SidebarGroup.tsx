import { ChevronDown, ChevronUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { useText } from '@/ui/useText'
import type { MenuGroup } from './menuEntries'
import { MenuRow } from './MenuRow'

interface Props {
  group: MenuGroup
  open: boolean
  folded: boolean
  /** The current view is one of its entries. */
  holdsView: boolean
  onPress: () => void
  children: ReactNode
}

export function SidebarGroup({ group, open, folded, holdsView, onPress, children }: Props) {
  const { t } = useText()
  const label = t(group.labelKey)
  const showsEntries = open && !folded
  const Chevron = open ? ChevronUp : ChevronDown

  return (
    <>
      <MenuRow
        icon={group.icon}
        label={label}
        folded={folded}
        aria-expanded={showsEntries}
        aria-current={(folded && holdsView) || undefined}
        onClick={onPress}
      >
        <span className="min-w-0 flex-1 truncate">{label}</span>
        <Chevron className="text-muted" />
      </MenuRow>
      {showsEntries && (
        <div role="group" aria-label={label} className="mb-1 ml-4.5 animate-appear border-l pl-1.5">
          {children}
        </div>
      )}
    </>
  )
}
