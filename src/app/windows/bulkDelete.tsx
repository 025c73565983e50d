import { BulkDeleteDialog } from '@/leads/list/BulkDeleteDialog'
import { deleteSelection } from '../handlers/selection'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function BulkDelete({ root }: BinderProps) {
  const { selectedLeadsForExport, setIsBulkDeleteModalOpen } = root
  const actions = useActions(root, { deleteSelection })
  return (
    <BulkDeleteDialog
      count={selectedLeadsForExport.length}
      onDelete={actions.deleteSelection}
      onClose={() => setIsBulkDeleteModalOpen(false)}
    />
  )
}
