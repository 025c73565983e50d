import type { WynikOcenyPokrycia } from '../coverage/sprawdzPokrycieSzkody'
import type { ClaimDraft, ClaimFacts } from './claimDraft'

/** What every step of the wizard gets. */
export interface WizardStep {
  draft: ClaimDraft
  change: (values: Partial<ClaimDraft>) => void
  facts: ClaimFacts
  wynik: WynikOcenyPokrycia | null
}
