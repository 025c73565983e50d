// Sends a notification to a person's phone.
import type { Stored } from '@/core/database/documents'
import { userPath } from '@/core/paths'
import type { UserProfile } from '@/core/records/user'
import { NotConfigured, type PushMessage } from './providers/contract'
import type { Services } from './services'

const tokenFields = ['fcmToken', 'nativePushToken'] as const

/** None for a person who has no phone registered, wants no notifications or is blocked. */
export function pushTokensOf(profile: UserProfile | null): string[] {
  if (!profile || profile.isBlocked || profile.notificationsEnabled === false) return []
  return [...new Set(tokenFields.flatMap((name) => profile[name] || []))]
}

/** Tokens that turn out dead are forgotten. */
export async function pushTo(
  { documents, providers }: Pick<Services, 'documents' | 'providers'>,
  profile: Stored<UserProfile> | null,
  message: PushMessage,
): Promise<void> {
  const tokens = pushTokensOf(profile)
  if (!profile || tokens.length === 0) return
  const dead = await providers.push.send(tokens, message).catch((error: unknown): string[] => {
    if (error instanceof NotConfigured) return []
    throw error
  })
  if (dead.length === 0) return

  await documents.transaction(async (tx) => {
    // The phone may have reported a new one meanwhile.
    const stored = await tx.find<UserProfile>(userPath(profile.id))
    const gone = tokenFields.filter((name) => dead.includes(stored?.[name] ?? ''))
    if (gone.length > 0) tx.update(userPath(profile.id), Object.fromEntries(gone.map((name) => [name, null])))
  })
}
