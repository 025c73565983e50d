// Which insurance a client's notes speak of.

export type Potrzeba = 'health' | 'accident' | 'life' | 'business'

interface NeedWords {
  /** Whole words. */
  dokladne?: readonly string[]
  poczatki: readonly string[]
  /** Two words in a row. */
  frazy?: readonly string[]
}

const words = (text: string) => text.trim().split(/\s+/)

export const slownikPotrzeb: Record<Potrzeba, NeedWords> = {
  health: {
    dokladne: words('rak raka rakiem raku zdrowie zdrowia zdrowiu zdrowotne zdrowotna zdrowotnej zdrowotny'),
    poczatki: words('nowotw onkolog szpital chorob zachorow leczen operacj'),
  },
  accident: { dokladne: ['nnw'], poczatki: words('wypadk wypadek złaman zlaman kontuzj uraz') },
  life: {
    poczatki: words('życiow zyciow spadk sierot'),
    frazy: ['na życie', 'na zycie', 'zabezpieczenie rodziny', 'zabezpieczyć rodzinę', 'zabezpieczyc rodzine'],
  },
  business: {
    dokladne: words('b2b nip regon'),
    poczatki: words('firm biznes spółk spolk działalnoś dzialalnos przedsiębior przedsiebior'),
  },
}

/** One expression a need: the texts of ten thousand clients are read word by word otherwise. */
const patterns = Object.entries(slownikPotrzeb).map(([need, { dokladne = [], poczatki, frazy = [] }]) => {
  const whole = [...dokladne, ...frazy].map((phrase) => `${phrase} `)
  return [need as Potrzeba, new RegExp(` (?:${[...whole, ...poczatki].join('|')})`)] as const
})

const betweenWords = /[^a-ząćęłńóśźż0-9]+/g

export function wykryjPotrzeby(text: string | null | undefined): Record<Potrzeba, boolean> {
  const spaced = ` ${(text ?? '').toLowerCase().normalize('NFC').replace(betweenWords, ' ')} `
  const found = { health: false, accident: false, life: false, business: false }
  for (const [need, pattern] of patterns) found[need] = pattern.test(spaced)
  return found
}
