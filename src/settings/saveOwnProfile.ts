import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { db, updateDocument } from '@/platform/database'
import type { SettingsProps } from './settingsPanel'

/** For a choice that acts at once: it shows through the live profile, and goes back by itself when it is refused. */
export async function saveOwnProfile(
  { user, setAiToast }: Pick<SettingsProps, 'user' | 'setAiToast'>,
  changes: Partial<UserProfile>,
): Promise<void> {
  try {
    await updateDocument(db, userPath(user.uid), changes)
  } catch {
    setAiToast({ type: 'error', message: translate('sek.SettingsView.nieUdaloSieZapisacUstawienia') })
  }
}
