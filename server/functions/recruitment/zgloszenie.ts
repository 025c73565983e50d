import { z } from 'zod'
import { quickestFormMs } from '@/core/limits/quickestForm'
import { poprawnyEmail, toLowerTrimmed } from '@/core/contact/emails'
import { phoneDigits, shortestPhone } from '@/core/contact/phoneNumbers'
import {
  doswiadczenieKandydata,
  isLinkedInProfile,
  odpowiedziRejestru,
  produktySprzedawane,
} from '@/core/recruitment/answers'
import { applicationLimits } from '@/core/recruitment/limits'
import { longestText } from '@/core/limits/textLimits'
import { oczyscTekst, przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'
import { openOffer } from '../../recruitment/openOffer'
import { recruitmentRefusal } from '../../recruitment/refusal'
import { readGivenFile, storeCandidate } from '../../recruitment/storeCandidate'
import { serverFunction } from '../frame/serverFunction'
import { enforceThrottle, perDay, perHour } from '../frame/throttle'

const bytesPerMB = 1024 * 1024
/** Whoever shares an address with somebody who fills our disk can still apply. */
const usualBytes = bytesPerMB / 2
/** The confirming mail greets him by his name, and must not carry a stranger's link to whomever he likes. */
const holdsLink = /[:/@]|\.\p{L}{2}/u

/** Of all that comes, only files are long: tidying such a name takes seconds. */
const typed = z.string().max(longestText).default('')
const ticked = z.boolean().default(false)

const form = z.object({
  ...{ s: typed, zrodlo: typed, www: typed, imie: typed, nazwisko: typed, email: typed, telefon: typed },
  ...{ miasto: typed, doswiadczenie: typed, rejestr: typed, linkedin: typed, wiadomosc: typed },
  ...{ zgodaRekrutacja: ticked, zgodaWeryfikacja: ticked, zgodaPrzyszle: ticked },
  sprzedawal: z.array(z.string()).default([]),
  czasMs: z.number().default(0),
  pliki: z.array(z.object({ nazwa: typed, rodzaj: typed, dane: z.string() })).default([]),
})

/** Takes an application from the public page of an offer. */
export default serverFunction({
  route: '/api/rekrutacja/zgloszenie',
  caller: 'anyone',
  throttle: perHour(600),
  maxMegabytes: 9,
  body: form,
  async handle(call) {
    const { body, documents, origin } = call
    const offer = await openOffer(documents, body.s.toLowerCase())
    // A program fills in every field, or all of them at once. It need not learn that nothing was stored.
    if (body.www || body.czasMs < quickestFormMs) return

    const person = readPerson(body)
    // Before its files are read: that is what costs.
    const refuse = (blad: string) => () => Promise.reject(recruitmentRefusal(blad))
    const perForm = perHour('LIMIT_PUBLIC_FORMS_PER_HOUR')
    await enforceThrottle(call, ['applications', offer.id, origin], perForm).catch(refuse('limit'))
    const files = await readFiles(body.pliki)
    const bytes = files.reduce((sum, file) => sum + file.bytes.length, 0)
    if (bytes > applicationLimits.razemMaxMB * bytesPerMB) throw recruitmentRefusal('pliki_za_duze')
    if (bytes > usualBytes) {
      const perAddress = perDay('LIMIT_APPLICATION_MEGABYTES_PER_DAY')
      const megabytes = Math.ceil(bytes / bytesPerMB)
      await enforceThrottle(call, ['application-megabytes', origin], perAddress, megabytes).catch(
        refuse('limit_plikow'),
      )
    }
    // He was told that it took too long, and will send it again.
    call.signal.throwIfAborted()
    const kiedy = nowIso()
    await storeCandidate(
      call,
      {
        ...person,
        orgId: offer.orgId,
        zrodlo: przytnij(body.zrodlo, 30).toLowerCase(),
        stronaId: offer.id,
        oferta: { tytul: offer.tytul, miasto: offer.miasto, nazwaBiura: offer.nazwaBiura },
        ...(offer.jezyk && { jezyk: offer.jezyk }),
        zgody: { rekrutacja: true, przyszle: body.zgodaPrzyszle, kiedy },
        utworzono: kiedy,
        historia: [{ kiedy, kto: 'system', co: 'Zgłoszenie przez stronę rekrutacyjną' }],
      },
      { files, sendsMail: true },
    )
  },
})

function readPerson(body: z.output<typeof form>) {
  const { zgodaRekrutacja, zgodaWeryfikacja, doswiadczenie, rejestr } = body
  const imie = oczyscTekst(body.imie).slice(0, 60)
  const nazwisko = oczyscTekst(body.nazwisko).slice(0, 80)
  const email = toLowerTrimmed(body.email)
  const telefon = przytnij(body.telefon, 24)
  const linkedin = body.linkedin.trim()
  const pola = [
    (!imie || holdsLink.test(imie)) && 'imie',
    !nazwisko && 'nazwisko',
    !poprawnyEmail(email) && 'email',
    phoneDigits(telefon).length < shortestPhone && 'telefon',
    !Object.hasOwn(doswiadczenieKandydata, doswiadczenie) && 'doswiadczenie',
    linkedin && !(isLinkedInProfile(linkedin) && linkedin.length <= 200) && 'linkedin',
    !zgodaRekrutacja && 'zgodaRekrutacja',
    !zgodaWeryfikacja && 'zgodaWeryfikacja',
  ].filter(Boolean)
  if (pola.length > 0) throw recruitmentRefusal('pola', { pola })
  return {
    ...{ imie, nazwisko, email, telefon, linkedin, doswiadczenie },
    miasto: przytnij(body.miasto, 80),
    rejestr: Object.hasOwn(odpowiedziRejestru, rejestr) ? rejestr : '',
    sprzedawal: Object.keys(produktySprzedawane).filter((code) => body.sprzedawal.includes(code)),
    wiadomosc: przytnij(body.wiadomosc, 2000),
  }
}

async function readFiles(given: z.output<typeof form>['pliki']) {
  if (given[0]?.rodzaj !== 'cv') throw recruitmentRefusal('brak_cv')
  if (given.length > applicationLimits.files) throw recruitmentRefusal('za_duzo_plikow')
  const files = await Promise.all(
    given.map((file, place) => readGivenFile({ ...file, rodzaj: place === 0 ? 'cv' : 'inny' })),
  )
  const fault = files.find((one) => one.fault)?.fault
  if (fault) throw recruitmentRefusal(fault)
  return files.map(({ file }) => file)
}
