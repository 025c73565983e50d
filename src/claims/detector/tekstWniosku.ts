import type { Lead } from '@/core/records/lead'
import { translateInto } from '@/core/texts/text'
import { etykietaSwiadczenia } from '@/terms/detectorWording'
import type { WynikPolisyWykrywacza } from '@/terms/detector/policzSwiadczenia'
import { czyMozliwe } from '@/terms/detector/position'
import type { ZdarzenieKlienta } from '@/terms/detector/zdarzenie'
import { tekstDlaTowarzystwa } from '@/terms/reportingRules'
import { nazwaZdarzenia } from './eventForm'

/** What the agent pastes into the insurer's form: the event, and the benefits that are asked for. */
export function tekstWniosku(
  lead: Pick<Lead, 'name' | 'companyName'>,
  event: ZdarzenieKlienta,
  { polisa, pozycje }: Pick<WynikPolisyWykrywacza, 'polisa' | 'pozycje'>,
): string {
  const text = tekstDlaTowarzystwa({
    klient: lead.name || lead.companyName,
    osoba: event.osoba,
    towarzystwo: polisa.towarzystwo,
    produkt: polisa.produkt,
    numerPolisy: polisa.numer,
    data: event.data,
    rodzaj: nazwaZdarzenia(event.rodzaje),
    opis: event.opis,
  })
  const benefits = pozycje.filter(czyMozliwe).map(({ kod }) => translateInto('pl', etykietaSwiadczenia(kod)))
  return benefits.length > 0 ? `${text}\nWnioskowane świadczenia: ${[...new Set(benefits)].join(', ')}` : text
}
