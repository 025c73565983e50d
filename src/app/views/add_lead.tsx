import { handleAddLead } from '@/leads/forms/addLead'
import { AddLeadView } from '@/leads/forms/AddLeadView'
import { onCardScan } from '@/leads/forms/scanCard'
import { onVoiceAutofill } from '@/voice/leadAutofill'
import { declineDemo, holdsDemoLead } from '../guide/guideDemoLead'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function AddLead({ root }: BinderProps) {
  const { user, adminMode, allUsersDisplayList, actingAs, newLead, setNewLead, isSaving, setAiToast, setView } = root
  const onSave = holdsDemoLead(newLead) ? declineDemo : handleAddLead
  const actions = useActions(root, { onSave, onCardScan, onVoiceAutofill })
  return (
    <AddLeadView
      {...actions}
      adder={{ user, adminMode, allUsersDisplayList, actingAs }}
      newLead={newLead}
      setNewLead={setNewLead}
      isSaving={isSaving}
      setAiToast={setAiToast}
      onBack={() => setView('list')}
    />
  )
}
