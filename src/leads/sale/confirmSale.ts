import { leadPermissions, type LeadWriter } from '@/core/leads/leadPermissions'
import { type ApkUst, grupaStanuApk, ustalStanApk } from '@/core/leads/needsState'
import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { SaleDetails } from '@/core/records/sale'
import type { OfficeAuthor } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { giveBack } from '@/ui/lostTexts'
import type { SetToast } from '@/ui/toastMessage'
import { failureText } from '@/core/texts/userError'
import { saveContactConsent } from '../gdpr/contactConsent'
import { db, runTransaction } from '@/platform/database'
import { isRefusal } from '../keptNotes'
import { missingInStored, saleChanges } from './saleChanges'

interface Deps extends LeadWriter {
  user: OfficeAuthor
  apkUst: ApkUst
  setAiToast: SetToast
  setApkPoSprzedazy: (lead: Lead) => void
}

/**
 * False when it could not be stored; the person has then been told why. What is stored since its window was opened, though
 * that answer was lost, is stored once.
 */
export async function handleConfirmSale(
  deps: Deps,
  leadId: string,
  sale: SaleDetails,
  openedAt = nowIso(),
): Promise<boolean> {
  const { user, setAiToast } = deps
  let sold: Lead
  try {
    const { lead, missing } = await storeSale(leadId, sale, user, openedAt)
    sold = lead
    // Under its number it may also have been registered elsewhere in other words, or for another child.
    giveBack(translate('sek.LostTexts.sprzedazJest', { klient: leadDisplayName(lead) }), missing)
  } catch (error) {
    console.error('Błąd zapisu sprzedaży:', error)
    // The client may have gone back to his adviser, or to another one.
    const reason = isRefusal(error) ? 'sek.agenciStruktury.bladUprawnienia' : 'app.toastSaveError'
    setAiToast({ type: 'error', message: failureText(error, translate(reason)) })
    return false
  }

  if (sale.zgodaKontakt !== undefined) {
    await saveContactConsent({ db, lead: sold, zgoda: sale.zgodaKontakt, user, userOrgId: user.orgId }).catch(
      (error: unknown) => console.error('Błąd zapisu zgody przy sprzedaży:', error),
    )
  }
  setAiToast({ type: 'success', message: translate('app.toastSaleRegistered') })
  const lacksAnalysis = grupaStanuApk(ustalStanApk(sold, deps.apkUst)) === 'brak'
  if (lacksAnalysis && leadPermissions(deps, sold).needs) deps.setApkPoSprzedazy(sold)
  return true
}

/** Gives the lead without its history, in which an earlier sale would be taken for this one. */
function storeSale(leadId: string, sale: SaleDetails, seller: OfficeAuthor, openedAt: string) {
  return runTransaction(db, async (tx) => {
    const stored = await tx.read<Lead>(leadPath(leadId))
    const missing = missingInStored(stored, sale, openedAt)
    if (missing !== undefined) return { lead: { ...stored, history: [] }, missing }
    const changes = saleChanges(stored, sale, seller)
    tx.update(leadPath(leadId), changes)
    return { lead: { ...stored, ...changes, history: [] }, missing: '' }
  })
}
