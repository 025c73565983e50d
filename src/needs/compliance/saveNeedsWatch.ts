import { toLowerTrimmed } from '@/core/contact/emails'
import type { ApkUst } from '@/core/leads/needsState'
import { organizationPath, userPath } from '@/core/database/paths'
import type { UstawieniaApk } from '@/core/records/organization'
import type { SessionUser } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { nowIso, warsawToday } from '@/core/time/today'
import { failureText } from '@/core/texts/userError'
import { db, updateDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'

type Choice = Pick<UstawieniaApk, 'pilnuj' | 'uznajDrukTU'>

/** Writes only what was switched: a colleague may have changed the rest since it was drawn. */
export async function saveNeedsWatch(
  user: Pick<SessionUser, 'uid' | 'email' | 'orgId'>,
  { zrodlo, pilnuj }: ApkUst,
  choice: Choice,
  now = new Date(),
): Promise<void> {
  const changes: UstawieniaApk = {
    ...choice,
    // Sales made before the watch was switched on do not count.
    ...(choice.pilnuj && !pilnuj && { odKiedy: warsawToday(now) }),
    zmieniono: nowIso(now),
    zmienil: toLowerTrimmed(user.email),
  }
  const byPath = Object.fromEntries(Object.entries(changes).map(([name, value]) => [`apk.${name}`, value]))
  try {
    await updateDocument(db, zrodlo === 'biuro' ? organizationPath(user.orgId) : userPath(user.uid), byPath)
    setAiToast({ type: 'success', message: translate('sek.Apk.zapisanoUstawieniaAnalizyPotrzeb') })
  } catch (error) {
    console.error('[APK ustawienia]', error)
    setAiToast({ type: 'error', message: failureText(error, translate('sek.Apk.nieUdaloSieZapisacUstawien')) })
  }
}
