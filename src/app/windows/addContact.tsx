import { handleAddContactToMyList } from '@/messaging/contactNetwork'
import { OknoDodaniaKontaktu } from '@/messaging/OknoDodaniaKontaktu'
import { handleSearchContact } from '../handlers/contactHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function AddContact({ root }: BinderProps) {
  const { setIsAddContactModalOpen } = root
  const actions = useActions(root, { handleSearchContact, handleAddContactToMyList })

  return (
    <OknoDodaniaKontaktu
      onSearch={actions.handleSearchContact}
      onInvite={actions.handleAddContactToMyList}
      onClose={() => setIsAddContactModalOpen(false)}
    />
  )
}
