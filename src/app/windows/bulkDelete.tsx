import { isRealOfficeId } from '@/core/people/roles'
import { BulkDeleteDialog } from '@/leads/list/BulkDeleteDialog'
import { deleteSelection } from '../handlers/selection'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function BulkDelete({ root }: BinderProps) {
  const { selectedLeadsForExport, setIsBulkDeleteModalOpen, trashLeads, user } = root
  const actions = useActions(root, { deleteSelection })
  return (
    <BulkDeleteDialog
      count={selectedLeadsForExport.length}
      inOffice={isRealOfficeId(user.orgId)}
      withOpenClaim={trashLeads
        .filter(({ id, szkodySkrot }) => selectedLeadsForExport.includes(id) && szkodySkrot?.otwarte)
        .map(({ name }) => name ?? '')}
      onDelete={actions.deleteSelection}
      onClose={() => setIsBulkDeleteModalOpen(false)}
    />
  )
}
