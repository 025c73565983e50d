import { foldAccents } from '../foldText'

/**
 * Surnames that are heard in many a sentence without naming anybody, folded: "w maju" is no Ewelina Maj, "ma kota" no Jan
 * Kot, and "musiał zapłacić" no Adam Musiał.
 */
export const everydayNames: ReadonlySet<string> = new Set(
  `styczen luty marzec kwiecien maj czerwiec lipiec sierpien wrzesien pazdziernik listopad grudzien
  poniedzialek wtorek sroda czwartek piatek sobota niedziela zima wiosna lato mroz burza wiatr
  baran bocian bobr byk dzik golab jelen karp kogut komar kos kot koziol kruk kura lis mucha mysz osiol pajak rak ryba
  slon sowa sroka wilk wrobel wrona zajac zuk
  cebula dab grab groch gruszka jagoda kapusta kwiat las lipa malina ogorek pietruszka rosa roza sliwa sosna wisnia
  kamien gora morze piasek rzeka skala woda zagroda
  krawiec krol kowal kucharz lekarz malarz murarz piekarz pisarz rolnik rybak ksiadz soltys stolarz szewc wojt zolnierz
  brat dziadek malec maz sasiad syn wnuk czech niemiec polak
  broda glowa gardlo kolano noga reka skora ucho zab
  dom garaz garnek gwozdz kasa korona kula maslo mlot piec pila rada rata ser szkoda umowa zgoda
  bialy czarny czerwony cichy dlugi dobry drogi duzy gruby maly mily mlody nowy stary szybki wazny wesoly wolny zielony
  musial`.split(/\s+/),
)

const titles = /^pan(?:a|em|i|ia|u|stwo|stwa|stwu|stwem)?$/

interface SaidWord {
  /** Folded. */
  said: string
  isCapital: boolean
  /** Surely a name: behind "pan", or with a capital letter in mid-sentence. */
  isName: boolean
}

export function saidWords(text: string): SaidWord[] {
  const found = [...text.matchAll(/\p{L}+/gu)]
  return found.map(({ 0: word, index }, place) => {
    const isCapital = /^\p{Lu}/u.test(word)
    const isWithin = /[^\s.!?:]\s*$/.test(text.slice(0, index))
    const isTitled = titles.test(foldAccents(found[place - 1]?.[0]))
    return { said: foldAccents(word), isCapital, isName: isTitled || (isCapital && isWithin) }
  })
}
