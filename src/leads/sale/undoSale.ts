import { isConfirmed, type RequestConfirm } from '@/core/confirmRequest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/paths'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { arrayUnion, db, removeField, updateDocument } from '@/platform/database'

interface Deps {
  user: { email: string }
  requestConfirm: RequestConfirm
  setAiToast: SetToast
  setForcedPortfolioLeadId: (leadId: null) => void
}

const undoneText = '🗑️ COFNIĘTO SPRZEDAŻ. Klient został wycofany z Portfela do Bazy Głównej.'

/**
 * Takes the client out of the portfolio, with all his policies. `soldAt`, files and claims stay. False when the person
 * changed his mind or it could not be stored.
 */
export async function handleDeletePolicy(deps: Deps, leadId: string): Promise<boolean> {
  const { user, requestConfirm, setAiToast, setForcedPortfolioLeadId } = deps
  if (!(await isConfirmed(requestConfirm, translate('sek.plikiKlienta.cofnijSprzedaz'), 'danger'))) return false
  try {
    await updateDocument(db, leadPath(leadId), {
      status: 'W obsłudze',
      amount: '',
      policyType: '',
      premiumType: removeField(),
      activePolicy: removeField(),
      policies: removeField(),
      history: arrayUnion(makeHistoryEntry('system', undoneText, user.email)),
    })
  } catch (error) {
    console.error('Błąd usuwania polisy:', error)
    setAiToast({ type: 'error', message: translate('app.toastDbDeleteError') })
    return false
  }
  setAiToast({ type: 'success', message: translate('app.toastClientReturned') })
  setForcedPortfolioLeadId(null)
  return true
}
