import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { alarm, raiseAlarm } from './czatOrganizacji/alarm'
import { announce } from './czatOrganizacji/announce'
import { addressBook, presenceAround } from './czatOrganizacji/directory'

export default serverFunction({
  caller: 'signed-in',
  body: z.discriminatedUnion('akcja', [
    z.object({ akcja: z.enum(['ksiazka', 'obecnosc']) }),
    z.object({ akcja: z.literal('ogloszenie'), tekst: z.string().trim().min(1).max(2000) }),
    alarm.extend({ akcja: z.literal('alarm') }),
  ]),
  async handle(call) {
    const { body, caller, documents } = call
    const viewer = caller.visits ?? caller
    switch (body.akcja) {
      case 'ksiazka':
        return addressBook(documents, viewer)
      case 'obecnosc':
        return { obecnosc: await presenceAround(documents, viewer) }
      case 'ogloszenie':
        return announce(call, body.tekst)
      case 'alarm':
        return raiseAlarm(call, body)
    }
  },
})
