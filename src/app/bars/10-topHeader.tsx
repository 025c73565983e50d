import type { BinderProps } from '../root'
import { TopHeader } from './TopHeader'

export default function PhoneHeader({ root }: BinderProps) {
  const { allUsersDisplayList, selectedAgentFilter, setSelectedAgentFilter, setIsQuickCaptureOpen } = root
  const filter = { agents: allUsersDisplayList, selected: selectedAgentFilter, onSelect: setSelectedAgentFilter }

  return (
    <TopHeader
      userOrgId={root.userOrgId}
      filter={root.isActuallyAdminMode ? filter : undefined}
      mobileMenuOpen={root.mobileMenuOpen}
      setMobileMenuOpen={root.setMobileMenuOpen}
      onQuickCapture={() => setIsQuickCaptureOpen(true)}
    />
  )
}
