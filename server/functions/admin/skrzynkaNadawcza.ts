/*
 * Lists the outbox for a super admin and tells from the settings which channels are configured.
 */
import { z } from 'zod'
import { readOutbox } from '../../providers/outbox'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'super-admin',
  body: z.object({ od: z.coerce.date().optional() }),
  // `od` goes on as milliseconds, or as undefined when left out.
  handle: async ({ body, documents, settings }) => ({
    wiadomosci: await readOutbox(documents, body.od?.getTime()),
    /** What leaves this server. */
    wysyla: { email: !!settings.SMTP_URL, sms: !!settings.SMS_KEY },
  }),
})
