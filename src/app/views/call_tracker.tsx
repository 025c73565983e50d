import { Lock } from 'lucide-react'
import { useEffect } from 'react'
import { isSuperAdminEmail } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import { CallTracker } from '@/reports/callTracker/CallTracker'
import { EmptyState } from '@/ui/EmptyState'
import { Page } from '@/ui/Page'
import { useReportLeads } from '../derived/useReportLeads'
import { ReportLeadsLoading } from '../ReportLeadsLoading'
import type { BinderProps } from '../root'

export default function CallTrackerBinder({ root }: BinderProps) {
  const { user, isGhostMode, isActuallyAdminMode, selectedAgentFilter, allUsersDisplayList, maskLead } = root
  const { leads, hasLeads, load } = useReportLeads(root)
  const isClosed = isGhostMode && !isSuperAdminEmail(root.realAdminData?.email)
  useEffect(() => {
    if (!isClosed) void load()
  }, [isClosed, load])

  if (isClosed) {
    return (
      <EmptyState
        className="mt-16"
        icon={Lock}
        title={translate('sek.App.radarPolaczenWidokAgenta')}
        text={translate('sek.App.taSekcjaJestDostepnaTylkoDla')}
      />
    )
  }
  if (!hasLeads) return <ReportLeadsLoading root={root} onRetry={() => load(true)} />
  return (
    <Page>
      <CallTracker
        user={user}
        leads={leads}
        maskLead={maskLead}
        navigateToLead={root.navigateToLead}
        isAdminMode={isActuallyAdminMode && !isGhostMode}
        selectedAgentFilter={selectedAgentFilter}
        allUsers={allUsersDisplayList}
      />
    </Page>
  )
}
