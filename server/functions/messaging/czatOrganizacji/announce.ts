import { serverTime } from '@/core/database/documents'
import { dataPath, messagesCollection } from '@/core/database/paths'
import { companyChannelId } from '@/core/records/messages'
import { msPerDay } from '@/core/time/days'
import { pushTo } from '../../../pushTo'
import { say, sayTo } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { peopleAround } from './directory'

const longestPreview = 200

/** A director's word to all offices of his structure. Once stored it stands, whatever becomes of the pushes. */
export async function announce(call: Call<'signed-in'>, text: string): Promise<void> {
  const { caller, documents } = call
  if (!caller.structure) throw new Refusal(403, say('server.noRight'))
  const { offices, people } = await peopleAround(documents, caller)

  await documents.add(dataPath(messagesCollection), {
    text,
    senderEmail: caller.email,
    senderName: caller.profile?.name || caller.email,
    recipientEmail: companyChannelId,
    orgId: caller.orgId,
    strukturaId: caller.structure.id,
    biuraStruktury: offices,
    timestamp: serverTime(),
    read: false,
  })

  // Rung once each, however many people there are.
  const { isAllowed } = await call.counters.take(['announcement-pushes', caller.uid], { limit: 20, windowMs: msPerDay })
  if (!isAllowed) return
  const push = {
    type: 'CHAT_MESSAGE',
    body: text.slice(0, longestPreview),
    data: { senderEmail: companyChannelId },
  }
  const values = { name: caller.structure.nazwa }
  const ring = (person: (typeof people)[number]) =>
    pushTo(call, person, { ...push, title: sayTo(person)('server.announcementTitle', values) })
  await Promise.allSettled(people.filter(({ id }) => id !== caller.uid).map(ring))
}
