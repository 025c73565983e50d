import { z } from 'zod'
import { nazwaLubEmail } from '@/core/people/people'
import { imieIInicjal, tematyPolecen } from '@/core/referrers/referrers'
import { translate } from '@/core/texts/text'
import { openReferrerByCode } from '../../referrers/clientForm'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'

/** The form on which a client leaves his contact by himself. */
export default serverFunction({
  method: 'GET',
  route: '/api/polecam/strona',
  caller: 'anyone',
  throttle: perHour(300),
  query: z.object({ t: z.literal('klient'), k: z.string().max(40) }),
  async handle({ documents, query }) {
    const { referrer, office } = await openReferrerByCode(documents, query.k)
    return {
      biuro: { nazwa: office.name, logo: office.logo },
      tematy: tematyPolecen,
      zakaz: translate('server.referrers.noHealthData'),
      oswiadczenie: translate('server.referrers.phoneConsent', { office: office.name }),
      rodo: translate('server.referrers.clientRodo', { office: office.name }),
      opiekun: { nazwa: nazwaLubEmail(office.agent) },
      polecajacy: { etykieta: imieIInicjal(referrer.imie, referrer.nazwisko) },
    }
  },
})
