import { translate } from '@/core/texts/text'
import { hasDraft } from '@/calendar/notes/storedDraft'
import { keptForms } from '@/platform/keptForms'
import { sendKeptNotes } from '@/leads/keptNotes'
import { auth } from '@/platform/accounts'
import { countUnsent, db } from '@/platform/database'
import { unsentFiles } from '@/platform/keptFiles'
import { keptTalks } from '@/trainer/desk/keptTalks'
import { handleLogout } from './handleLogout'

/** The person's own way out. He is asked first about what is on this device alone. */
export async function askAndLogOut(): Promise<void> {
  const lost = await countKept()
  if (lost > 0 && !confirm(translate('sek.App.wylogowacMimoNotatek', { n: lost }))) return
  const unsent = await countUnsent(db).catch(() => 0)
  if (unsent > 0 && !confirm(translate('sek.App.wylogowacMimoZmian', { n: unsent }))) return
  const dropsUnsent = unsent > 0 && confirm(translate('sek.App.usunacNiewyslaneZmiany'))
  await handleLogout({ dropsUnsent })
}

async function countKept(): Promise<number> {
  const { currentUser } = auth
  if (!currentUser) return 0
  const notes = await sendKeptNotes(currentUser).catch(() => 0)
  const { uid, email } = currentUser
  const files = await unsentFiles(uid)
  return notes + files.length + keptForms(uid).length + keptTalks(uid).length + Number(hasDraft(email))
}
