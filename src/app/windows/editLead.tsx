import { isOwnLead } from '@/core/leads/leadAccess'
import { leadPermissions } from '@/core/leads/leadPermissions'
import { EditLeadModal } from '@/leads/forms/EditLeadModal'
import { handleUpdateLead } from '@/leads/forms/updateLead'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function EditLead({ root }: BinderProps) {
  const { editingLead, user, isAdmin, allUsersDisplayList, myAssistantDelegations, setIsEditModalOpen } = root
  const actions = useActions(root, { handleUpdateLead })
  if (!editingLead) return null

  return (
    <EditLeadModal
      key={editingLead.id}
      lead={editingLead}
      agentsList={isAdmin || isOwnLead(editingLead, user) ? allUsersDisplayList : []}
      hidesAmount={!leadPermissions({ user, myAssistantDelegations }, editingLead).money}
      onSave={actions.handleUpdateLead}
      onClose={() => setIsEditModalOpen(false)}
    />
  )
}
