// Sends a notification to a person's phone.
import type { Stored } from '@/core/database/documents'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import type { Documents } from './database/contract'
import { NotConfigured, type PushMessage } from './providers/contract'
import { countSending, refundSending } from './sendingLimits'
import type { Services } from './services'
import { sendsPushes } from './settings'

const tokenFields = ['fcmToken', 'nativePushToken'] as const

/** None for a person who has no phone registered, wants no notifications or is blocked. */
export function pushTokensOf(profile: UserProfile | null): string[] {
  if (!profile || profile.isBlocked || profile.notificationsEnabled === false) return []
  return [...new Set(tokenFields.flatMap((name) => profile[name] || []))]
}

/**
 * Name the uid of whoever causes it, unless the time does: beyond his limit it is left out. Tokens that turn out dead are
 * forgotten.
 */
export async function pushTo(
  services: Pick<Services, 'counters' | 'documents' | 'providers' | 'settings'>,
  profile: Stored<UserProfile> | null,
  message: PushMessage,
  causedBy?: string,
): Promise<'rung' | 'beyondLimit' | 'hasNoPhone'> {
  const { documents, providers, settings } = services
  const tokens = pushTokensOf(profile)
  if (!profile || tokens.length === 0) return 'hasNoPhone'
  if (causedBy && !(await countSending(services, 'pushes', causedBy)).isAllowed) return 'beyondLimit'
  const dead = await providers.push.send(tokens, message).catch(async (error: unknown): Promise<string[] | null> => {
    if (causedBy) await refundSending(services, 'pushes', causedBy)
    if (error instanceof NotConfigured) return null
    throw error
  })
  if (!dead || !sendsPushes(settings)) return 'hasNoPhone'
  if (dead.length > 0) await forgetTokens(documents, profile, dead)
  return dead.length < tokens.length ? 'rung' : 'hasNoPhone'
}

/** However much there is to tell under one key, somebody hears of it once in that time; the app shows the rest. */
export async function tellOnceIn(
  windowMs: number,
  key: readonly string[],
  { counters }: Pick<Services, 'counters'>,
  tell: () => Promise<unknown>,
): Promise<void> {
  if (!(await counters.take(key, { limit: 1, windowMs })).isAllowed) return
  await tell().catch(async (error: unknown) => {
    // Others who were turned away meanwhile have been counted too.
    await counters.clear(key)
    throw error
  })
}

export function pushOnceIn(
  windowMs: number,
  key: readonly string[],
  ...given: Parameters<typeof pushTo>
): Promise<void> {
  return tellOnceIn(windowMs, key, given[0], () => pushTo(...given))
}

async function forgetTokens(documents: Documents, profile: Stored<UserProfile>, dead: string[]): Promise<void> {
  await documents.transaction(async (tx) => {
    // The phone may have reported a new one meanwhile.
    const stored = await tx.find<UserProfile>(userPath(profile.id))
    const gone = tokenFields.filter((name) => dead.includes(stored?.[name] ?? ''))
    if (gone.length > 0) tx.update(userPath(profile.id), Object.fromEntries(gone.map((name) => [name, null])))
  })
}
