import { AfterCallPanel } from '@/leads/contact/AfterCallPanel'
import { handleSaveCallResult } from '@/leads/contact/calls'
import { forgetStartedCall } from '@/leads/contact/startedCall'
import { declineDemo, isStandIn } from '../guide/guideDemoLead'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function AfterCall({ root }: BinderProps) {
  const { callResultLead: lead, setCallResultLead, setIsCallResultModalOpen } = root
  const actions = useActions(root, { handleSaveCallResult, declineDemo })
  if (!lead) return null

  function close() {
    if (!isStandIn(lead)) forgetStartedCall()
    setIsCallResultModalOpen(false)
    setCallResultLead(null)
  }

  return (
    <AfterCallPanel
      key={lead.id}
      leadName={lead.name}
      onSave={async (result) => {
        if (!isStandIn(lead)) return actions.handleSaveCallResult(lead, result)
        actions.declineDemo()
        return true
      }}
      onClose={close}
    />
  )
}
