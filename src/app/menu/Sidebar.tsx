import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type KeyboardEvent, useRef } from 'react'
import { flushSync } from 'react-dom'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { Modal } from '@/ui/Modal'
import { useIsPhone } from '@/ui/useIsPhone'
import { useText } from '@/ui/useText'
import { holdsEntry, type MenuContent, type MenuEntry, type MenuGroup } from './menuEntries'
import { MenuFooter } from './MenuFooter'
import { MenuHeader, type OfficeLogo } from './MenuHeader'
import { NotificationCentre } from './NotificationCentre'
import { RoleSwitch } from './RoleSwitch'
import { SessionLine } from './SessionLine'
import { SidebarGroup } from './SidebarGroup'
import { SidebarItem } from './SidebarItem'
import { useMenuGroups } from './useMenuGroups'
import { useNotificationCentre } from './useNotificationCentre'

interface Props {
  content: MenuContent
  view: string
  /** Counters by the id of their entry. */
  badges: Partial<Record<string, number>>
  onChoose: (id: string) => void
  onQuickCapture: () => void
  person: string
  userOrgId: string | null
  officeLogo: OfficeLogo
  /** Given for those who may use the manager's view. */
  roleSwitch?: { role: string; adminMode: boolean; setAdminMode: (on: boolean) => void }
  isSidebarCollapsed: boolean
  setIsSidebarCollapsed: (collapsed: boolean) => void
  mobileMenuOpen: boolean
  setMobileMenuOpen: (open: boolean) => void
}

/** A column beside the main area; on phones a drawer. */
export function Sidebar(props: Props) {
  const { content, view, badges, onChoose, onQuickCapture, roleSwitch, setIsSidebarCollapsed, setMobileMenuOpen } =
    props
  const { t } = useText()
  const isPhone = useIsPhone()
  const folded = props.isSidebarCollapsed && !isPhone
  const { isGroupOpen, setGroupOpen } = useMenuGroups(content.groups, view)
  const centre = useNotificationCentre()
  const bell = useRef<HTMLButtonElement>(null)

  function choose(id: string) {
    setMobileMenuOpen(false)
    onChoose(id)
  }

  function capture() {
    setMobileMenuOpen(false)
    onQuickCapture()
  }

  function pressGroup(group: MenuGroup) {
    setGroupOpen(group, folded || !isGroupOpen(group))
    if (folded) setIsSidebarCollapsed(false)
  }

  function closeCentre() {
    // The bell takes the focus only once the menu under the panel is no longer inert.
    flushSync(centre.closeAsRead)
    bell.current?.focus()
  }

  const item = (entry: MenuEntry) => (
    <SidebarItem
      key={entry.id}
      entry={entry}
      active={entry.id === (view === 'kanban' ? 'list' : view)}
      folded={folded}
      badge={badges[entry.id]}
      onChoose={choose}
    />
  )

  const menu = (
    <nav
      aria-label={t('nav.mainMenu')}
      className={classes('group/menu relative z-header h-full flex-none border-r bg-canvas', folded ? 'w-20' : 'w-64')}
    >
      <div
        inert={centre.isOpen}
        onKeyDown={walkRows}
        className="flex h-full flex-col overflow-y-auto overscroll-contain"
      >
        <div className="relative flex-none border-b pb-2.5">
          <MenuHeader
            officeLogo={props.officeLogo}
            folded={folded}
            isPhone={isPhone}
            unread={centre.unread}
            bellRef={bell}
            onBell={() => centre.setOpen(true)}
            onQuickCapture={capture}
          />
          <SessionLine person={props.person} orgId={props.userOrgId} folded={folded} />
        </div>
        {roleSwitch && <RoleSwitch {...roleSwitch} folded={folded} />}
        <div className="grow p-2 md:min-h-48 md:overflow-y-auto">
          {content.blocks.map((block) => (
            <div key={block[0].id} className="after:mx-2.5 after:my-1.75 after:block after:border-t last:after:hidden">
              {block.map(item)}
            </div>
          ))}
          {content.groups.map((group) => (
            <SidebarGroup
              key={group.id}
              group={group}
              open={isGroupOpen(group)}
              folded={folded}
              holdsView={holdsEntry(group, view)}
              onPress={() => pressGroup(group)}
            >
              {group.entries.map(item)}
            </SidebarGroup>
          ))}
          {content.afterGroups.map(item)}
        </div>
        <MenuFooter folded={folded}>{content.footer.map(item)}</MenuFooter>
        {!isPhone && <FoldButton folded={folded} onPress={() => setIsSidebarCollapsed(!folded)} />}
      </div>
      {centre.isOpen && (
        <NotificationCentre
          announcements={centre.announcements}
          expandedIds={centre.expandedIds}
          onToggleCard={centre.toggleCard}
          onClose={closeCentre}
          onPressOutside={() => centre.setOpen(false)}
        />
      )}
    </nav>
  )

  if (!isPhone) return menu
  if (!props.mobileMenuOpen) return null
  return (
    <Modal
      aria-label={t('nav.mainMenu')}
      veilClassName="z-drawer"
      className="h-full bg-canvas pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] shadow-dialog transition-transform duration-base ease-out outline-none starting:-translate-x-full"
      onDismiss={() => setMobileMenuOpen(false)}
    >
      {menu}
    </Modal>
  )
}

/** On the menu's edge; under a finger a row at its end, since there it would lie on the screen beside it. */
function FoldButton({ folded, onPress }: { folded: boolean; onPress: () => void }) {
  const { t } = useText('nav')
  return (
    <IconButton
      label={folded ? t('expandMenu') : t('collapseMenu')}
      icon={folded ? ChevronRight : ChevronLeft}
      variant="secondary"
      onClick={onPress}
      className={classes(
        'absolute top-1/2 -right-3 size-6 rounded-full transition-opacity',
        'touch:static touch:h-11 touch:w-full touch:rounded-none touch:border-0 touch:border-t touch:bg-transparent',
        !folded && 'group-hover/menu:opacity-100 focus-visible:opacity-100 pointer-fine:opacity-0',
      )}
    />
  )
}

/** The arrow keys go from row to row, round at the ends. */
function walkRows(event: KeyboardEvent<HTMLElement>) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-menu-row]')]
  const place = rows.findIndex((row) => row === event.target)
  if (!step || place < 0) return
  event.preventDefault()
  rows.at((place + step) % rows.length)?.focus()
}
