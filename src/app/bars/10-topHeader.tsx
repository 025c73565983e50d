import { watch } from '../navigation/trail'
import type { BinderProps } from '../root'
import { TopHeader } from './TopHeader'

export default function PhoneHeader({ root }: BinderProps) {
  const { allUsersDisplayList, selectedAgentFilter, setTrail, setIsQuickCaptureOpen } = root
  const onSelect = (agent: string) => setTrail(watch(agent))
  const filter = { agents: allUsersDisplayList, selected: selectedAgentFilter, onSelect }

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
