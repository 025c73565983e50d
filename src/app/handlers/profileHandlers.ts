// What the account window changes. Each handler says how it went, and the window shows that.
import { organizationPath, userPath } from '@/core/database/paths'
import { cleanPhone, shortestPhone } from '@/core/contact/phoneNumbers'
import type { SessionUser } from '@/core/records/user'
import { section, translate } from '@/core/texts/text'
import type { ActionReport } from '@/ui/toastMessage'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { updateDisplayName, updatePassword } from '@/platform/accounts'
import { db, setDocument, updateDocument } from '@/platform/database'
import type { OfficeDetails } from '@/settings/account/OfficeTab'

interface Deps {
  user: Pick<SessionUser, 'uid' | 'orgId'>
}

const text = section('sek.App')
const shortestPassword = 6

export async function handleUpdateProfileName({ user }: Deps, typed: string): Promise<ActionReport> {
  const name = typed.trim()
  try {
    await updateDisplayName(name)
    await updateDocument(db, userPath(user.uid), { name })
    return { type: 'success', message: text('nazwaUzytkownikaZostalaZmieniona') }
  } catch (error) {
    console.error('Zmiana nazwy:', error)
    return { type: 'error', message: text('bladPodczasZmianyNazwy') }
  }
}

export async function handleUpdateProfilePhone({ user }: Deps, typed: string): Promise<ActionReport> {
  const phone = cleanPhone(typed)
  if (phone.length < shortestPhone) return { type: 'error', message: translate('app.toastPhoneInvalid') }
  try {
    await updateDocument(db, userPath(user.uid), { phone })
    return { type: 'success', message: translate('app.accountPhoneSaved') }
  } catch (error) {
    return { type: 'error', message: text('bladZapisuZ', { blad: errorMessage(error) }) }
  }
}

export async function handleUpdatePassword(password: string, repeated: string): Promise<ActionReport> {
  if (password.length < shortestPassword) return { type: 'error', message: text('hasloMin6') }
  if (password !== repeated) return { type: 'error', message: text('haslaNieSaIdentyczne') }
  try {
    await updatePassword(password)
    return { type: 'success', message: text('hasloZmienione') }
  } catch (error) {
    const isOffline = errorCode(error) === 'auth/network-request-failed'
    return {
      type: 'error',
      message: isOffline ? text('brakPolaczeniaZSerwerem') : text('hasloWymaganePonowneZalogowanie'),
    }
  }
}

export async function handleUpdateOffice({ user }: Deps, changed: Partial<OfficeDetails>): Promise<ActionReport> {
  try {
    const details = Object.fromEntries(Object.entries(changed).map(([name, typed]) => [name, typed.trim()]))
    await setDocument(db, organizationPath(user.orgId), details, { merge: true })
    return { type: 'success', message: translate('app.accountOfficeSaved') }
  } catch {
    return { type: 'error', message: translate('sek.SettingsView.nieUdaloSieZapisacUstawienia') }
  }
}
