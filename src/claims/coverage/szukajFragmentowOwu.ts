// Finds the passages of a product's terms that speak of an event.
import { normalizujTekstOwu } from '@/core/texts/foldText'
import type { FragmentOwu, KotwicaOwu } from '@/core/records/terms'
import { spojniki, wordStarts } from '@/core/terms/termsWords'
import type { Database } from '@/platform/database'
import { fragmentyZKotwica, type Fragment, idFragmentowZeSlowami, wczytajFragmenty } from '@/terms/indexReader'

/**
 * Written without Polish marks, as in `moj`, because the words are compared only after
 * `normalizujTekstOwu` has folded them.
 */
const slowaPomijane = new Set([...spojniki, 'mam', 'mi', 'mnie', 'moj', 'moja'])

/** A word that holds the stem brings these along. */
const synonimyZapytania = Object.entries({
  nowotwor: 'rak guz onkolog zlosliw lagodn neoplaz carcinoma sarcoma przerzut inwazyjn',
  zgon: 'smierc umier zmarl zgonu zgonem',
  wypadek: 'uraz nieszczesliw nagly zewnetrzn przyczyn komunikacyj ruch wypadku',
  zlaman: 'kosc promieniow lokciow udow piszczel obojczyk zebr kreg',
  wyplat: 'swiadczen suma procent uszczerb odszkodowan uposazon wyplata',
  karenc: 'okres oczekiwan miesiac miesiace lat lata dni rozpocz uplyw',
  szpital: 'hospital lecz pobyt oiom oddzial izba przyjec',
  zalan: 'zalanie woda wyciek przewod instalacj cieczy sasiad',
  pozar: 'ogien pozaru spalen dym',
  kradziez: 'kradziez wlamani rabunek zabezpiecz',
  kolizj: 'pojazd zderzen kolizji uszkodzeni naprawa kosztorys',
  zglosz: 'zawiadom niezwlocz obowiazk termin dni powiadom',
})

/** What the question is about. */
const cechyPytania = {
  table: /tabela|procent|uszczerb|kwota|pln|zl|suma|swiadczen/,
  waiting: /karenc|okres|uplyw|miesiac|lat|lata/,
  cancer: /nowotwor|rak|guz|onkolog|zlosliw|przerzut/,
  exclusions: /wylacz|ogranicz|nie ponosi|odpowiedzialn/,
  duties: /zglosz|obowiaz|zawiadom|termin/,
  child: /dziec|syn|cork/,
}

/**
 * Taken from the keys of the patterns, so the points table below can't name a topic that has no
 * pattern.
 */
type Flag = keyof typeof cechyPytania

/**
 * Digits from start to end: `14` passes, `14dni` does not.
 */
const isNumber = (word: string) => /^\d+$/.test(word)

/** Numbers first, then the longest: they tell most. */
export function slowaZapytania(query: string): string[] {
  // Single characters go here, digits included, so `5` is lost while `14` stays.
  const words = normalizujTekstOwu(query)
    .split(' ')
    .filter((word) => word.length >= 2 && !slowaPomijane.has(word))
  // The stem may stand anywhere in the word: `zalania` holds `zalan` and brings `woda`, `wyciek`
  // and the rest. The added words are not looked up again, so one synonym can't pull in the next
  // group.
  const added = words.flatMap((word) =>
    synonimyZapytania.filter(([stem]) => word.includes(stem)).flatMap(([, others]) => others.split(' ')),
  )
  const withStarts = [...words, ...added].flatMap((word) => [word, ...wordStarts(word)])
  // The caller cuts this list to its first entries, so the order decides what is looked up at all.
  // `dom zalanie 14` puts `14` first, then `zalanie`, with `dom` behind it.
  return [...new Set(withStarts)].sort((a, b) => Number(isNumber(b)) - Number(isNumber(a)) || b.length - a.length)
}

/** By sort of chunk: the points when the question is about it, and otherwise. */
const anchorPoints: Partial<Record<KotwicaOwu, readonly [Flag | null, number, number]>> = {
  exclusions: ['exclusions', 22, 10],
  definitions: [null, 0, 8],
  table: ['table', 35, 6],
  waiting_period: ['waiting', 25, 4],
  critical_illness: ['cancer', 18, 4],
}

/**
 * Adds up points for the words found, the sorts of the chunk and the topic of the question. The
 * result is only good for ranking chunks of one search against each other, and it never falls
 * below 0.
 */
export function punktyFragmentu(chunk: FragmentOwu, words: readonly string[], query: string): number {
  const asked = normalizujTekstOwu(query)
  const isAbout = (flag: Flag) => cechyPytania[flag].test(asked)
  const text = chunk.norm || normalizujTekstOwu(chunk.text)
  // A hit is any occurrence inside the text, also within a longer word. Two-letter words would
  // match almost everywhere, so they count only when they are numbers.
  const hits = words.filter((word) => (word.length > 2 || isNumber(word)) && text.includes(word))

  // Longer words weigh more: 7 letters give 6 + 3 = 9, and from 20 letters on the sum stays at 16.
  let points = hits.reduce((sum, word) => sum + 6 + Math.min(10, Math.floor(word.length / 2)), 0)
  // A chunk may be of several sorts, and their points add up. An exclusions chunk gets 22 when the
  // question is about exclusions and 10 when not; definitions have no topic and get 8 either way;
  // a sort missing from the table gets 0.
  for (const anchor of chunk.anchors ?? []) {
    const [flag, wanted, otherwise] = anchorPoints[anchor] ?? [null, 0, 0]
    points += flag && isAbout(flag) ? wanted : otherwise
  }
  // The text has to speak both of reporting and of a time limit. `sprawdzPokrycieSzkody` adds
  // words for reporting and duties to its query, so in its searches the question always passes the
  // first test.
  if (isAbout('duties') && /zawiadom|zglos/.test(text) && /dni|niezwlocz/.test(text)) points += 25
  if (!isAbout('child') && text.includes('dziec')) points -= 8
  // These three steps build on each other: 2 hits add 10, 3 add 26 and 5 add 48, so a chunk with
  // many of the words overtakes one with a single long word.
  if (hits.length >= 2) points += 10
  if (hits.length >= 3) points += 16
  if (hits.length >= 5) points += 22
  return Math.max(0, points)
}

const wordsLookedUp = 12
const chunksPerWord = 40
const mostChunks = 200
const fewChunks = 8
const chunksPerAnchor = 4

/**
 * A fallback that doesn't depend on the words of the question. `obligations` has no entry in the
 * points table, so such chunks rank by their words and the duties bonus.
 */
async function ofEverySort(db: Database, productId: string): Promise<Fragment[]> {
  const anchors: KotwicaOwu[] = ['exclusions', 'definitions', 'obligations']
  return (await Promise.all(anchors.map((anchor) => fragmentyZKotwica(db, productId, anchor, chunksPerAnchor)))).flat()
}

/** The best passages first. */
export async function szukajFragmentowOwu(
  db: Database,
  productId: string,
  query: string,
  ile = 12,
): Promise<Fragment[]> {
  const words = slowaZapytania(query)
  // Only the index lookup is limited to 12 words; the ranking below still uses the full list.
  const lookedUp = words.filter((word) => word.length >= 3 || isNumber(word)).slice(0, wordsLookedUp)
  const ids = await idFragmentowZeSlowami(db, productId, lookedUp, chunksPerWord)
  const found = await wczytajFragmenty(db, productId, ids.slice(0, mostChunks))
  const more = found.length < fewChunks ? await ofEverySort(db, productId) : []
  // Keyed by `chunkId`, because the fallback can bring a chunk that the words had already found,
  // and it would otherwise take two of the `ile` places.
  return [...new Map([...found, ...more].map((chunk) => [chunk.chunkId, chunk])).values()]
    .map((chunk) => ({ chunk, points: punktyFragmentu(chunk, words, query) }))
    .sort((a, b) => b.points - a.points)
    .slice(0, ile)
    .map(({ chunk }) => chunk)
}
