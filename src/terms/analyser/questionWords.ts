// What a question asks for, in the words of the index.
import { normalizujTekstOwu } from '@/core/texts/foldText'
import { extractKeywords, spojniki, wordStarts } from '@/core/terms/termsWords'

export const analyzerStopWords: ReadonlySet<string> = new Set([...spojniki, 'mam'])

/** A word that holds the stem brings these along. */
const analyzerSynonyms = Object.entries({
  nowotwor: 'rak guz onkolog zlosliw lagodn neoplaz carcinoma sarcoma przerzut inwazyjn',
  zgon: 'smierc umier zmarl zgonu zgonem',
  samoboj: 'samobojstw targnal karenc okres uplyw po lata rok miesiac miesiace 24 12',
  wypadek: 'uraz nieszczesliw nagly zewnetrzn przyczyn komunikacyj ruch wypadku',
  zlaman: 'kosc promieniow lokciow udow piszczel obojczyk zebr kreg',
  reka: 'konczyna gorna ramie przedramie nadgarstek dlon',
  noga: 'konczyna dolna udo podudzie stopa kostka kolano',
  wyplat: 'swiadczen suma procent uszczerb odszkodowan uposazon wyplata',
  karenc: 'okres oczekiwan miesiac miesiace lat lata dni rozpocz uplyw od po 24 12',
  szpital: 'hospital lecz pobyt oiom oddzial izba przyjec',
})

const intentSigns = {
  table: /tabela|procent|uszczerb|kwota|pln|zl|suma|swiadczen/,
  suicide: /samoboj|targnal/,
  waiting: /karenc|okres|uplyw|miesiac|miesiace|lat|lata|24|12|3|2/,
  cancer: /nowotwor|rak|guz|onkolog|zlosliw|lagodn|przerzut/,
  exclusions: /wylacz|ogranicz|nie ponosi|odpowiedzialn/,
  child: /dziec|syn|cork/,
}
const asksForList = /list|katalog|wykaz|jakie|wszystkie|rodzaj/
const namesIllness = /zachor|chorob|powazn|nowotw|schorzen/

export type QuestionIntent = Record<keyof typeof intentSigns | 'catalog', boolean>

export function detectQuestionIntent(question: string): QuestionIntent {
  const asked = normalizujTekstOwu(question)
  const flags = Object.entries(intentSigns).map(([name, sign]) => [name, sign.test(asked)])
  return { ...Object.fromEntries(flags), catalog: asksForList.test(asked) && namesIllness.test(asked) }
}

export const isNumber = (word: string) => /^\d+$/.test(word)

/** Numbers first, then the longest: they tell most. */
export function buildSearchTerms(question: string): string[] {
  const words = normalizujTekstOwu(question)
    .split(' ')
    .filter((word) => word.length >= 2 && !analyzerStopWords.has(word))
    .flatMap((word) => /^(\d+)([a-z]+)$/.exec(word)?.slice(1) ?? [word])
  const added = words.flatMap((word) =>
    analyzerSynonyms.filter(([stem]) => word.includes(stem)).flatMap(([, others]) => others.split(' ')),
  )
  const all = new Set([...words, ...added].flatMap((word) => [word, ...wordStarts(word)]))
  return [...all]
    .filter((word) => word.length >= 2)
    .sort((a, b) => Number(isNumber(b)) - Number(isNumber(a)) || b.length - a.length)
}

const mostLegalWords = 15

export function legalSearchTerms(question: string): string[] {
  return extractKeywords(question).slice(0, mostLegalWords)
}
