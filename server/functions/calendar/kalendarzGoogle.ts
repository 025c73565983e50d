import { z } from 'zod'
import type { PushState } from '@/core/records/calendarSharing'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { type Call, serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'
import { askConsent, type Connection, connectionPath, disconnect, queuePush } from './sharing/connections'
import { pushCalendar } from './sharing/pushCalendar'
import { sharingSettings } from './sharing/sharingSettings'

/** The push of the caller's own calendar into his outside account. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.discriminatedUnion('akcja', [
    z.object({ akcja: z.literal(['stan', 'synchronizuj', 'rozlacz']) }),
    sharingSettings.pick({ szczegoly: true }).extend({ akcja: z.literal('ustaw') }),
    sharingSettings.extend({ akcja: z.literal('start') }),
  ]),
  throttle: perHour(120),
  async handle(call) {
    const { body, documents, providers } = call
    const { uid, email } = call.caller
    const connection = await ownConnection(call)

    switch (body.akcja) {
      case 'stan':
        return { skonfigurowane: providers.calendar.isConfigured, ...stateOf(connection) }
      case 'start': {
        const { akcja: _, ...settings } = body
        return { adres: await askConsent(call, { ...settings, uid, email }) }
      }
      case 'rozlacz':
        return connection ? disconnect(call, connection) : {}
      case 'ustaw':
        requireActive(connection)
        return documents.batch((batch) => {
          batch.update(connectionPath(email), { szczegoly: body.szczegoly })
          queuePush(batch, email)
        })
      case 'synchronizuj':
        requireActive(connection)
        await pushCalendar(call, email, new Date(), { isAfresh: true })
        return requireActive(await ownConnection(call))
    }
  },
})

/** An address may have belonged to somebody else before. */
async function ownConnection({ documents, caller }: Call<'signed-in'>): Promise<Connection | null> {
  const connection = await documents.find<Connection>(connectionPath(caller.email))
  return connection?.uid === caller.uid ? connection : null
}

function stateOf(connection: Connection | null): PushState {
  if (!connection) return { polaczone: false }
  const { status, googleEmail, ostatniaSynchronizacja, szczegoly } = connection
  return { polaczone: true, status, googleEmail, ostatniaSynchronizacja, szczegoly }
}

function requireActive(connection: Connection | null): void {
  if (connection?.status !== 'aktywne') throw new Refusal(409, say('server.calendarNotConnected'))
}
