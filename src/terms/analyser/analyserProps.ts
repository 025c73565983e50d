import type { LeadFields } from '@/core/records/lead'
import type { SetToast } from '@/ui/toastMessage'

export interface AnalyserProps {
  /** Whom a question may name. */
  leads: readonly LeadFields[]
  setAiToast: SetToast
}
