import { handleInitiateCall } from '@/leads/calls'
import { KanbanView } from '@/leads/list/KanbanView'
import { handleInitiateSms } from '@/leads/sms'
import { updateLeadStatus } from '../handlers/leadChanges'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

function openInList({ setView, handleRowClick }: Root, leadId: string): void {
  setView('list')
  handleRowClick(leadId)
}

export default function Kanban({ root }: BinderProps) {
  const { currentLeads, user, actingAs, isActuallyAdminMode, searchTerm, handleViewChange } = root
  const actions = useActions(root, { updateLeadStatus, handleInitiateCall, handleInitiateSms, openInList })
  return (
    <KanbanView
      leads={currentLeads}
      // Leads that the person only supports are not in his funnel.
      ownerEmail={isActuallyAdminMode || actingAs ? null : user.email}
      searchTerm={searchTerm}
      actions={actions}
      onShowList={() => handleViewChange('list')}
    />
  )
}
