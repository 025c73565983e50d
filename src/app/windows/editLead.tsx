import { isKeptElsewhere, isOwnLead, possibleOwners } from '@/core/leads/leadAccess'
import { leadPermissions } from '@/core/leads/leadPermissions'
import { EditLeadModal } from '@/leads/forms/EditLeadModal'
import { type Edited, handleUpdateLead } from '@/leads/forms/updateLead'
import { mayEndListing } from '../handlers/leadChanges'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function EditLead({ root }: BinderProps) {
  const { editingLead, user, isAdmin, allUsersDisplayList, myAssistantDelegations, setIsEditModalOpen } = root
  const actions = useActions(root, { handleUpdateLead })
  if (!editingLead) return null

  async function save(leadId: string, edited: Edited) {
    if (edited.agentEmail === undefined || (await mayEndListing(root, editingLead)))
      await actions.handleUpdateLead(leadId, edited)
  }

  return (
    <EditLeadModal
      key={editingLead.id}
      lead={editingLead}
      agentsList={isAdmin || isOwnLead(editingLead, user) ? possibleOwners(allUsersDisplayList, editingLead) : []}
      isKeptElsewhere={isKeptElsewhere(editingLead, user)}
      hidesAmount={!leadPermissions({ user, myAssistantDelegations }, editingLead).money}
      onSave={save}
      onClose={() => setIsEditModalOpen(false)}
    />
  )
}
