import { ConsentModal } from '@/leads/gdpr/ConsentModal'
import { handleRegisterConsent } from '@/leads/gdpr/registerConsent'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Consent({ root }: BinderProps) {
  const { consentLead, setIsConsentModalOpen } = root
  const actions = useActions(root, { handleRegisterConsent })
  if (!consentLead) return null

  return (
    <ConsentModal
      lead={consentLead}
      onSave={actions.handleRegisterConsent}
      onClose={() => setIsConsentModalOpen(false)}
    />
  )
}
