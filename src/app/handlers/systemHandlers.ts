// The two requests that reach beyond the own account: to every browser, and to the system's administrator.
import { organizationPath, systemConfigPath } from '@/core/database/paths'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { errorMessage, failureText } from '@/core/texts/userError'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { db, runTransaction, serverTime, setDocument } from '@/platform/database'
import type { Root } from '../root'

/** Makes every signed-in page reload once, this one too. */
export async function onForceRefresh(): Promise<void> {
  if (!confirm(translate('sek.App.wymusicGlobalnyResetPrzegladarekUWszystk'))) return
  try {
    await setDocument(db, systemConfigPath(), { lastForceRefresh: serverTime() }, { merge: true })
    await logSystemEvent('critical', 'GLOBAL_RESET', 'Wysłano zdalny reset przeglądarek.')
    alert(translate('sek.App.resetZostalZapisany'))
  } catch (error) {
    console.error('Błąd globalnego resetu:', error)
    alert(translate('sek.App.bladZ', { blad: errorMessage(error) }))
  }
}

/** Marks the office for closing, after two questions, and signs out. */
export async function handleRequestAccountDeletion({ user, handleLogout }: Pick<Root, 'user' | 'handleLogout'>) {
  if (!confirm(`⚠️ ${translate('sek.App.czyNaPewnoChceszUsunacKonto')}`)) return
  if (!confirm(`🛑 ${translate('sek.App.ostatecznePotwierdzenieCzyJestesW100')}`)) return
  try {
    const request = { status: 'deletion_requested', deletionRequestedAt: nowIso(), deletedBy: user.email }
    // A request that waits for the connection would stay on the device: he is signed out at once.
    await runTransaction(db, async (tx) => tx.update(organizationPath(user.orgId), request))
  } catch (error) {
    console.error('Błąd zgłaszania usunięcia:', error)
    return alert(failureText(error, translate('sek.App.wystapilBladSkontaktujSieZAdministratore')))
  }
  alert(translate('sek.App.zgloszeniePrzyjeteKontoZostaloOznaczoneD'))
  await handleLogout()
}

export async function withdrawOfficeClosing({ user, setAiToast }: Pick<Root, 'user' | 'setAiToast'>): Promise<void> {
  try {
    await runTransaction(db, async (tx) => tx.update(organizationPath(user.orgId), { status: 'active' }))
    setAiToast({ type: 'success', message: translate('app.accountOfficeCloseWithdrawn') })
  } catch (error) {
    console.error('Błąd wycofania prośby o zamknięcie:', error)
    const message = failureText(error, translate('sek.App.wystapilBladSkontaktujSieZAdministratore'))
    setAiToast({ type: 'error', message })
  }
}
