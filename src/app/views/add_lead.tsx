import { type SetStateAction, useEffect, useEffectEvent, useState } from 'react'
import type { NewLeadForm } from '@/leads/emptyForms'
import { handleAddLead } from '@/leads/forms/addLead'
import { AddLeadView } from '@/leads/forms/AddLeadView'
import { onCardScan } from '@/leads/forms/scanCard'
import { onVoiceAutofill } from '@/voice/leadAutofill'
import { declineDemo, holdsDemoLead, inPlaceOfDemoLead } from '../guide/guideDemoLead'
import { back, change } from '../navigation/trail'
import type { BinderProps, Root } from '../root'
import { useOnChange } from '../state/useOnChange'
import { useActions } from '../useActions'

/**
 * For whom the client is being typed. When that adviser ends the access meanwhile, he stays the adviser's: the server
 * refuses him until the access is given again, and he does not pass to the assistant. Nor does he when a phone has ended
 * the page: she goes on for the same adviser.
 */
function useAdviser({ actingAs, myAssistantDelegations, newLeadAdviser, ...root }: Root) {
  const [adviser, setAdviser] = useState(newLeadAdviser ?? actingAs)
  const isStillServed = myAssistantDelegations.some(({ bossUid }) => bossUid === adviser?.bossUid)
  useOnChange(actingAs, (chosen) => (chosen || isStillServed) && setAdviser(chosen))
  const keep = useEffectEvent(() => {
    if (adviser?.bossUid !== newLeadAdviser?.bossUid) root.setNewLeadAdviser(adviser)
    if (adviser && !actingAs) root.setTrail(change({ bossUid: adviser.bossUid }))
  })
  useEffect(() => keep(), [adviser])
  return adviser
}

export default function AddLead({ root }: BinderProps) {
  const actingAs = useAdviser(root)
  const { user, adminMode, allUsersDisplayList, newLead, isSaving, setAiToast, trail, setTrail } = root
  const setNewLead = (change: SetStateAction<NewLeadForm>) => root.setNewLead(inPlaceOfDemoLead(change))
  const onSave = holdsDemoLead(newLead) ? declineDemo : handleAddLead
  const actions = useActions({ ...root, actingAs, setNewLead }, { onSave, onCardScan, onVoiceAutofill })
  return (
    <AddLeadView
      {...actions}
      adder={{ user, adminMode, allUsersDisplayList, actingAs }}
      newLead={newLead}
      setNewLead={setNewLead}
      isSaving={isSaving}
      setAiToast={setAiToast}
      onBack={() => {
        root.setGivenUpLead(newLead)
        setTrail(trail.length > 1 ? back : change({ view: 'list' }))
      }}
    />
  )
}
