// Looking after other people's accounts. Each handler ends with a toast.
import { userPath } from '@/core/database/paths'
import type { Coworker, Role } from '@/core/records/user'
import { czyRolaMenadzera, isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { section, translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { failureText } from '@/core/texts/userError'
import { askAdmin } from '@/admin/adminCall'
import { sendPasswordResetEmail } from '@/platform/accounts'
import { unsentLinkKey } from '@/auth/unsentNotice'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { callRoute } from '@/platform/callFunction'
import { db, runTransaction } from '@/platform/database'

interface Deps {
  setAiToast: SetToast
}

const text = section('sek.App')

const switchRefusalKeys: Record<string, string> = {
  siebie: 'sek.App.wylaczSiebie',
  rola: 'sek.App.wylaczRola',
  limit: 'sek.App.wylaczLimit',
}

function noteInJournal(account: Coworker, action: string, details: string): Promise<void> {
  return addAuditEntry(db, { type: 'warning', action, details, orgId: officeIdOf(account) })
}

// Transactions, since a write that waits for the connection would pass as an access that is already taken away.

/** The server shuts the login along with the profile. */
export async function onDeleteUser({ setAiToast }: Deps, account: Coworker): Promise<void> {
  const { uid, email, role } = account
  try {
    await runTransaction(db, async (tx) => tx.delete(userPath(uid)))
    const details = `Usunięto profil użytkownika ${email || uid} (rola: ${role || 'nieznana'}).`
    await noteInJournal(account, 'USUNIECIE_UZYTKOWNIKA', details)
    setAiToast({ type: 'success', message: text('uzytkownikZostalUsunietyZBazyDanych') })
  } catch (error) {
    setAiToast({ type: 'error', message: failureText(error, text('bladPodczasUsuwaniaUzytkownika')) })
  }
}

export async function handleChangeUserRole({ setAiToast }: Deps, account: Coworker, role: Role): Promise<void> {
  const { uid, email } = account
  try {
    // To an account that works alone nobody could be added.
    const needsOffice = czyRolaMenadzera({ role }) && !isRealOfficeId(account.orgId)
    if (needsOffice) await askAdmin('adminKonto', { uid, akcja: 'zalozBiuro' })
    await runTransaction(db, async (tx) => tx.update(userPath(uid), { role }))
    const details = `Zmieniono rolę użytkownika ${email || uid} z "${account.role || 'nieznana'}" na "${role}".`
    await noteInJournal(account, 'ZMIANA_ROLI', details)
    setAiToast({ type: 'success', message: text('zmienionoUprawnieniaUzytkownika') })
  } catch (error) {
    setAiToast({ type: 'error', message: failureText(error, text('bladPodczasZmianyUprawnien')) })
  }
}

export async function onToggleBlockUser({ setAiToast }: Deps, { uid, name, isBlocked }: Coworker): Promise<void> {
  try {
    const request = { akcja: isBlocked ? 'wlacz' : 'wylacz', uid }
    const { ok, answer } = await callRoute<{ blad: string }>('/api/rekrutacja/menadzer', request)
    const successKey = isBlocked ? 'sek.App.kontoZnowDziala' : 'sek.App.kontoWylaczoneKlienciZostajaWBiurze'
    const refusalKey = switchRefusalKeys[answer.blad ?? ''] ?? 'sek.App.nieUdaloSieZmienicKontaSprobuj'
    setAiToast({ type: ok ? 'success' : 'error', message: translate(ok ? successKey : refusalKey, { name }) })
  } catch {
    setAiToast({ type: 'error', message: text('brakPolaczeniaZSerwerem') })
  }
}

export async function handleResetUserPassword({ setAiToast }: Deps, email: string): Promise<void> {
  try {
    await sendPasswordResetEmail(email)
    const unsent = unsentLinkKey()
    if (unsent) return setAiToast({ type: 'warning', message: translate(unsent), stays: true })
    setAiToast({ type: 'success', message: text('wyslanoEMailZLinkiemDo', { email }) })
  } catch {
    setAiToast({ type: 'error', message: text('bladPodczasWysylaniaMailaResetujacego') })
  }
}
