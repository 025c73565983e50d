import { OfficeView } from '@/office/OfficeView'
import type { BinderProps } from '../root'

export default function Office({ root }: BinderProps) {
  const { user, userOrgId, actingAs, myAssistants, allUsersDisplayList, navigateToLead, requestConfirm } = root
  return (
    <OfficeView
      user={user}
      orgId={user.orgId || userOrgId}
      tab={root.officeTab}
      onTab={root.setOfficeTab}
      assistants={myAssistants}
      leads={actingAs ? root.ownLeads : root.currentLeads}
      coworkers={allUsersDisplayList}
      takenTime={root.takenTime}
      onOpenLead={navigateToLead}
      onAnswer={root.showRequest}
      requestConfirm={requestConfirm}
    />
  )
}
