import type { Stored } from '@/core/database/documents'
import { supportAccessCollection } from '@/core/database/paths'
import { isSupportAccessOpen } from '@/core/people/sessions'
import type { SupportAccessWindow, UserProfile } from '@/core/records/user'
import { section } from '@/core/texts/text'
import type { SetToast, ToastMessage } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { closeSupportSession, reloadAccount } from '@/platform/accounts'
import { callFunction, explainOffline } from '@/platform/callFunction'
import { db, readList } from '@/platform/database'

type Person = Pick<Stored<UserProfile>, 'id' | 'email' | 'orgId'>

interface Deps {
  crmUsers: readonly Person[]
  setAiToast: SetToast
}

const text = section('sek.wsparcieICzat')

/**
 * Takes a super administrator into the account of somebody who has let technical support in.
 * `target` is that person's address or id, or the id of an office, which stands for whoever there has let it in.
 */
export async function onEnterGhostMode({ crmUsers, setAiToast }: Deps, target: string): Promise<void> {
  const person =
    crmUsers.find(({ id, email }) => target === id || target === email) ??
    (await whoLetsIn(crmUsers.filter(({ orgId }) => target === orgId)))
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

/** The first member when nobody does: the server then says what is missing. */
async function whoLetsIn(members: readonly Person[]): Promise<Person | undefined> {
  const consents = await readList<SupportAccessWindow>(db, [supportAccessCollection]).catch(() => [])
  const open = consents.filter((consent) => isSupportAccessOpen(consent)).map(({ id }) => id)
  return members.find(({ id }) => open.includes(id)) ?? members[0]
}

function failure(message: string): ToastMessage {
  return { type: 'error', title: text('pomocTechniczna'), message }
}
