import { z } from 'zod'
import { errorMessage } from '@/core/texts/userError'
import { CalendarLost } from '../../providers/contract'
import { type Call, serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'
import { connect, takeAskedConsent } from './sharing/connections'
import { maySendOut } from './sharing/sharedEvents'

const answer = z.object({ state: z.string().default(''), code: z.string().optional(), error: z.string().optional() })

/** Where the consent page sends the browser back to. It goes on into the app, with the result in the address. */
export default serverFunction({
  method: 'GET',
  route: '/kalendarz/zgoda',
  caller: 'anyone',
  query: answer,
  throttle: perHour(120),
  async handle(call) {
    const location = `${call.settings.PUBLIC_URL}/?kalendarzGoogle=${await resultOf(call)}`
    return new Response(null, { status: 303, headers: { location } })
  },
})

async function resultOf(call: Call<'anyone', unknown, z.output<typeof answer>>) {
  const { state, code, error } = call.query
  const sharing = await takeAskedConsent(call, state)
  if (!sharing || !(await maySendOut(call.documents, sharing))) return 'blad'
  if (!code) return error === 'access_denied' ? 'anulowano' : 'blad'
  try {
    await connect(call, sharing, code)
    return 'ok'
  } catch (failure) {
    call.log.warn({ uid: sharing.uid, fault: errorMessage(failure) }, 'calendar not connected')
    return failure instanceof CalendarLost ? 'brak_zgody' : 'blad'
  }
}
