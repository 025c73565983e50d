// How far a person has come: on the device for the guide's menu, in the database for the owner's console.
import type { Path } from '@/core/database/documents'
import { dataPath, guideProgressCollection } from '@/core/database/paths'
import type { SessionUser } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { db, runTransaction } from '@/platform/database'
import { readStoredJson, writeStored } from '@/platform/deviceStore'

const watchedKey = 'kelvo-hologram-watched-steps'

export interface GuideProgress {
  email: string
  name: string
  orgId: string
  firstOpenedAt: string
  lastOpenedAt: string
  openCount: number
  /** By file name, when the step was last seen to its end. */
  watchedSteps: Record<string, string>
}

interface Deps {
  user: SessionUser
}

export function guideProgressDoc(uid: string): Path {
  return dataPath(guideProgressCollection, uid)
}

export function getWatchedGuideSteps(): string[] {
  return readStoredJson<string[]>(watchedKey, [])
}

export function markGuideStepWatched(file: string): void {
  writeStored(watchedKey, JSON.stringify([...new Set([...getWatchedGuideSteps(), file])]))
}

export function recordOpening({ user }: Deps): void {
  saveProgress(user).catch((error: unknown) =>
    console.warn('[KelvoGuideOverlay] Nie udało się zapisać otwarcia przewodnika:', errorMessage(error)),
  )
}

export function recordWatched({ user }: Deps, file: string): void {
  markGuideStepWatched(file)
  saveProgress(user, file).catch((error: unknown) =>
    console.warn('[KelvoGuideOverlay] Nie udało się zapisać postępu kroku:', errorMessage(error)),
  )
}

let lastSave: Promise<unknown> = Promise.resolve()

/** Without a file it counts an opening. One save waits for the other: steps can be clicked through faster than stored. */
function saveProgress(user: SessionUser, file?: string): Promise<void> {
  // What the support looks at is not the visited person's progress.
  if (user.isGhost) return Promise.resolve()
  const save = lastSave.then(() => storeProgress(user, file))
  lastSave = save.catch(() => null)
  return save
}

function storeProgress(user: SessionUser, file: string | undefined): Promise<void> {
  const path = guideProgressDoc(user.uid)
  return runTransaction(db, async (tx) => {
    const stored = await tx.find<GuideProgress>(path)
    const now = nowIso()
    const openings = stored?.openCount ?? 0
    tx.set(path, {
      email: user.email,
      name: user.name || user.displayName || '',
      orgId: user.orgId ?? '',
      firstOpenedAt: stored?.firstOpenedAt ?? now,
      lastOpenedAt: now,
      openCount: file ? Math.max(openings, 1) : openings + 1,
      watchedSteps: { ...stored?.watchedSteps, ...(file && { [file]: now }) },
    } satisfies GuideProgress)
  })
}
