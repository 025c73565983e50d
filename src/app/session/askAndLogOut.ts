import { translate } from '@/core/text'
import { sendKeptNotes } from '@/leads/keptNotes'
import { auth } from '@/platform/accounts'
import { handleLogout } from './handleLogout'

/** The person's own way out. He is asked first when notes would go that are on this device alone. */
export async function askAndLogOut(): Promise<void> {
  const { currentUser } = auth
  const lost = currentUser ? await sendKeptNotes(currentUser).catch(() => 0) : 0
  if (lost === 0 || confirm(translate('sek.App.wylogowacMimoNotatek', { n: lost }))) await handleLogout()
}
