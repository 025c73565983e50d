// Tells a colleague something, in whatever way reaches him.
import type { Stored } from '@/core/database/documents'
import type { UserProfile } from '@/core/records/user'
import { errorMessage } from '@/core/texts/userError'
import type { Mail, PushMessage } from './providers/contract'
import { pushTo } from './pushTo'
import { countSending, refundSending } from './sendingLimits'
import type { Services } from './services'
import { sendsMail } from './settings'
import { tellPerson } from './tellPerson'

interface Ways {
  /** Of the client whom the message names: it is erased with him. */
  leadId?: string | null
  /** Whose limits it counts for, unless the time causes it. Beyond them it does not ring. */
  causedBy?: string
  /** Where it does not ring, he gets this mail rather than a message in the messenger. */
  byMail?: Mail
  /** The open app shows it by itself: it is written only while a phone that he has cannot be reached. */
  isShown?: true
  /** The message that is written does not ring once the phone can be reached again. */
  isQuiet?: boolean
}

/**
 * Rings his phone, or else writes to him. No service that fails makes it throw, so nobody is told again because a
 * colleague's phone could not be reached.
 */
export async function reach(
  services: Pick<Services, 'counters' | 'documents' | 'log' | 'providers' | 'settings'>,
  person: Stored<UserProfile> | null | undefined,
  message: PushMessage,
  { leadId, causedBy, byMail, isShown, isQuiet = false }: Ways = {},
): Promise<'rung' | 'mailed' | 'written' | 'nobody'> {
  const { documents, log } = services
  if (person?.isBlocked) return 'nobody'
  const ringing = await pushTo(services, person ?? null, message, causedBy).catch((error: unknown) => {
    log.warn({ error: errorMessage(error), type: message.type }, 'a push failed, and the message is written instead')
    return 'unreachable' as const
  })
  if (ringing === 'rung') return 'rung'
  if (isShown && ringing === 'hasNoPhone') return 'nobody'
  if (byMail && (await isMailed(services, byMail, causedBy))) return 'mailed'
  if (!person) return 'nobody'
  const text = [message.title, message.body].join('\n')
  const staysQuiet = isQuiet || ringing === 'beyondLimit'
  await documents.batch((batch) => tellPerson(batch, person.email, text, leadId, { isQuiet: staysQuiet }))
  return 'written'
}

async function isMailed(
  services: Pick<Services, 'counters' | 'log' | 'providers' | 'settings'>,
  mail: Mail,
  causedBy?: string,
): Promise<boolean> {
  if (causedBy && !(await countSending(services, 'letters', causedBy)).isAllowed) return false
  try {
    await services.providers.email.send(mail)
    return sendsMail(services.settings)
  } catch (error) {
    services.log.warn({ error: errorMessage(error) }, 'a mail to a colleague failed')
    if (causedBy) await refundSending(services, 'letters', causedBy)
    return false
  }
}
