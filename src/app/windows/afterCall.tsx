import { AfterCallPanel } from '@/leads/AfterCallPanel'
import { handleSaveCallResult } from '@/leads/calls'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function AfterCall({ root }: BinderProps) {
  const { callResultLead: lead, setCallResultLead, setIsCallResultModalOpen } = root
  const actions = useActions(root, { handleSaveCallResult })
  if (!lead) return null

  function close() {
    setIsCallResultModalOpen(false)
    setCallResultLead(null)
  }

  return (
    <AfterCallPanel
      key={lead.id}
      leadName={lead.name}
      onSave={(result) => actions.handleSaveCallResult(lead, result)}
      onClose={close}
    />
  )
}
