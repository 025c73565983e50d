import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { accrualActions, accrualBody } from './polecajacyMenadzer/accruals'
import { agreementActions, agreementBody } from './polecajacyMenadzer/agreement'
import { dutyActions, dutyBody } from './polecajacyMenadzer/duties'
import { peopleActions, peopleBody } from './polecajacyMenadzer/people'
import { referralActions, referralBody } from './polecajacyMenadzer/referral'

/** All that the office changes about its referrers. Screens only read their records. */
export default serverFunction({
  caller: 'signed-in',
  body: z.union([peopleBody, referralBody, accrualBody, agreementBody, dutyBody]),
  // As everywhere, a visitor may look at money, but not decide about it, and he writes to nobody.
  refusesVisits: ({ akcja }) =>
    [
      ...['zatwierdzNaliczenie', 'poprawNaliczenie', 'odrzucNaliczenie', 'oznaczWyplacone'],
      ...['wyslijZaproszenie', 'wyslijProsbePotwierdzenia'],
    ].includes(akcja),
  async handle(call) {
    const { body } = call
    switch (body.akcja) {
      case 'dodaj':
        return peopleActions.add({ ...call, body })
      case 'edytuj':
        return peopleActions.edit({ ...call, body })
      case 'zmienWynagrodzenie':
        return peopleActions.changeTerms({ ...call, body })
      case 'wstrzymaj':
      case 'wznow':
      case 'zakoncz':
        return peopleActions.changeStatus({ ...call, body })
      case 'wyslijZaproszenie':
        return peopleActions.invite({ ...call, body })
      case 'dodajPolecenie':
        return referralActions.add({ ...call, body })
      case 'zatwierdzNaliczenie':
      case 'poprawNaliczenie':
        return accrualActions.approve({ ...call, body })
      case 'odrzucNaliczenie':
        return accrualActions.reject({ ...call, body })
      case 'oznaczWyplacone':
        return accrualActions.markPaid({ ...call, body })
      case 'pobierzUmowe':
        return agreementActions.download({ ...call, body })
      case 'zapiszWzorUmowy':
        return agreementActions.saveTemplate({ ...call, body })
      case 'ustawFunkcje':
        return agreementActions.setMode({ ...call, body })
      case 'oznaczInfoRodo':
        return dutyActions.markInformed({ ...call, body })
      case 'wyslijProsbePotwierdzenia':
        return dutyActions.askClient({ ...call, body })
    }
  },
})
