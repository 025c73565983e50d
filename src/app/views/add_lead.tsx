import type { SetStateAction } from 'react'
import type { NewLeadForm } from '@/leads/emptyForms'
import { handleAddLead } from '@/leads/forms/addLead'
import { AddLeadView } from '@/leads/forms/AddLeadView'
import { onCardScan } from '@/leads/forms/scanCard'
import { onVoiceAutofill } from '@/voice/leadAutofill'
import { declineDemo, holdsDemoLead, inPlaceOfDemoLead } from '../guide/guideDemoLead'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function AddLead({ root }: BinderProps) {
  const { user, adminMode, allUsersDisplayList, actingAs, newLead, isSaving, setAiToast, setView } = root
  const setNewLead = (change: SetStateAction<NewLeadForm>) => root.setNewLead(inPlaceOfDemoLead(change))
  const onSave = holdsDemoLead(newLead) ? declineDemo : handleAddLead
  const actions = useActions({ ...root, setNewLead }, { onSave, onCardScan, onVoiceAutofill })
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
