import type { FeedState } from '@/core/records/calendarSharing'
import { symmetricDecrypt } from 'better-auth/crypto'
import type { Services } from '../../../services'
import type { Sharing } from './sharingSettings'

export const feedLinksCollection = 'calendar_links'

/** Under its owner's uid. The hash finds it; the encrypted token lets him see his link again. */
export interface FeedLink extends Sharing {
  tokenHash: string
  encryptedToken: string
  ostatniOdczyt: string | null
}

export const feedLinkPath = (uid: string) => [feedLinksCollection, uid]

export async function feedStateOf({ secret, settings }: Services, link: FeedLink | null): Promise<FeedState> {
  if (!link) return { link: null }
  const token = await symmetricDecrypt({ key: secret, data: link.encryptedToken })
  const { szczegoly, ostatniOdczyt } = link
  return { link: `${settings.PUBLIC_URL}/kalendarz/${token}.ics`, szczegoly, ostatniOdczyt }
}
