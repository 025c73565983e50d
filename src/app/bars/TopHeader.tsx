import { Menu, SquarePen } from 'lucide-react'
import { appId, brandLine } from '@/core/settings'
import { IconButton } from '@/ui/IconButton'
import { ChatPlace } from '@/ui/Notice'
import { useIsPhone } from '@/ui/useIsPhone'
import { useText } from '@/ui/useText'
import { Brand } from '../menu/Brand'
import { AgentFilter, type AgentFilterProps } from './AgentFilter'

interface Props {
  userOrgId: string | null
  /** Given in the manager's view. */
  filter?: AgentFilterProps
  mobileMenuOpen: boolean
  setMobileMenuOpen: (open: boolean) => void
  onQuickCapture: () => void
}

/** The header of a phone, where the side menu is a drawer. */
export function TopHeader({ userOrgId, filter, mobileMenuOpen, setMobileMenuOpen, onQuickCapture }: Props) {
  const { t } = useText()
  const isPhone = useIsPhone()
  const brand =
    userOrgId === appId ? { name: 'Kelvo CRM' } : { name: 'KELVO', caption: brandLine && `KELVO ${brandLine}` }

  return (
    <header className="box-content flex h-17.25 flex-none items-center gap-1 relative border-b bg-surface pt-[env(safe-area-inset-top)] pr-2 pl-4 md:hidden [&>.icon-button_svg]:size-5">
      <div className="min-w-0 flex-1">
        <Brand size={36} {...brand} />
      </div>
      {isPhone && <ChatPlace />}
      <IconButton label={t('quickCapture.tooltip')} icon={SquarePen} onClick={onQuickCapture} />
      {filter && <AgentFilter {...filter} className="max-w-32.5 px-2.5" />}
      <IconButton
        label={t('nav.mainMenu')}
        icon={Menu}
        aria-haspopup="dialog"
        aria-expanded={mobileMenuOpen}
        data-zostaw-mikrofon
        onClick={() => setMobileMenuOpen(!mobileMenuOpen)}
      />
    </header>
  )
}
