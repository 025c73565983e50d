import { kwotaZl } from '@/core/amounts/formatAmounts'
import { nazwaLubEmail } from '@/core/people/people'
import { section } from '@/core/texts/text'
import { polishPlural } from '@/core/texts/textTools'
import { procentZaokraglony } from '../statistics'
import type { WynikOsoby } from './personResults'
import type { WynikiZespolu } from './teamResults'

const text = section('sek.zespol')

export interface DobraWiesc {
  typ: 'rekord' | 'pierwsza' | 'wzrost' | 'cel'
  /** The person's uid. */
  kto: string
  tekst: string
}

/** What a manager can praise this month. */
export function dobreWiesci(results: WynikiZespolu | null | undefined): DobraWiesc[] {
  return (results?.lista ?? []).flatMap(newsAbout)
}

function newsAbout(person: WynikOsoby): DobraWiesc[] {
  const { osoba, skladka, cel, wzrostMiesiecy: n } = person
  const [imie] = nazwaLubEmail(osoba).split(' ')
  const news: DobraWiesc[] = []
  const add = (typ: DobraWiesc['typ'], tekst: string) => news.push({ typ, kto: osoba.id, tekst })

  if (person.rekord) add('rekord', text('rekord', { imie, kwota: kwotaZl(skladka) }))
  if (person.pierwszaWMiesiacu) add('pierwsza', text('pierwsza', { imie }))
  if (n >= 3) {
    const several = text('wzrostMiesiace', { imie, n })
    add('wzrost', polishPlural(n, several, several, text('wzrostMiesiecy', { imie, n })))
  }
  if (cel && skladka >= cel) add('cel', text('celZrealizowany', { imie, p: procentZaokraglony(skladka, cel) }))
  return news
}
