import { handleArchiveLead } from '@/leads/list/archiveLeads'
import { ArchiveDialog } from '@/leads/list/ArchiveDialog'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function ArchiveLead({ root }: BinderProps) {
  const { setDeleteModalOpen, setLeadToDelete } = root
  const actions = useActions(root, { handleArchiveLead })

  function close() {
    setDeleteModalOpen(false)
    setLeadToDelete(null)
  }

  return <ArchiveDialog onArchive={actions.handleArchiveLead} onClose={close} />
}
