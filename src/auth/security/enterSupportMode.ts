import type { Stored } from '@/core/database/documents'
import type { UserProfile } from '@/core/records/user'
import { section } from '@/core/text'
import type { SetToast, ToastMessage } from '@/core/toastMessage'
import { errorMessage } from '@/core/userError'
import { closeSupportSession, reloadAccount } from '@/platform/accounts'
import { callFunction, explainOffline } from '@/platform/callFunction'

type Person = Pick<Stored<UserProfile>, 'id' | 'email' | 'orgId'>

interface Deps {
  crmUsers: readonly Person[]
  setAiToast: SetToast
}

const text = section('sek.wsparcieICzat')

/**
 * Takes a super administrator into the account of somebody who has let technical support in.
 * `target` is that person's address or id, or the id of an office, which stands for its first member.
 */
export async function onEnterGhostMode({ crmUsers, setAiToast }: Deps, target: string): Promise<void> {
  const person =
    crmUsers.find(({ id, email }) => target === id || target === email) ??
    crmUsers.find(({ orgId }) => target === orgId)
  if (!person) return setAiToast(failure(text('nieZnalezionoProfilu')))

  try {
    const { ok, answer } = await callFunction('startSupportSession', { targetUid: person.id })
    if (!ok) {
      return setAiToast({ type: 'warning', title: text('brakZgody'), message: answer.message || text('nieWpuscil') })
    }
    await reloadAccount()
  } catch (error) {
    // The visit may have begun on the server, and the page would not show it.
    await closeSupportSession()
    return setAiToast(
      failure(text('nieOtwartoWejscia', { blad: errorMessage(explainOffline(error)) || text('bladPolaczenia') })),
    )
  }
  // Loaded anew, so that nothing of the visitor's own account stays in the page.
  location.replace('/')
}

function failure(message: string): ToastMessage {
  return { type: 'error', title: text('pomocTechniczna'), message }
}
