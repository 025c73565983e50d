import { handleAddLead } from '@/leads/addLead'
import { AddLeadView } from '@/leads/AddLeadView'
import { onCardScan } from '@/leads/scanCard'
import { onVoiceAutofill } from '@/voice/leadAutofill'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function AddLead({ root }: BinderProps) {
  const { user, adminMode, allUsersDisplayList, newLead, setNewLead, isSaving, setAiToast, setView } = root
  const actions = useActions(root, { onSave: handleAddLead, onCardScan, onVoiceAutofill })
  return (
    <AddLeadView
      {...actions}
      adder={{ user, adminMode, allUsersDisplayList }}
      newLead={newLead}
      setNewLead={setNewLead}
      isSaving={isSaving}
      setAiToast={setAiToast}
      onBack={() => setView('list')}
    />
  )
}
