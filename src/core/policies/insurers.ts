import type { ProfilIdd } from '../records/user'
import { oczyscTekst, splitListText } from '../texts/textTools'

type Text = string | null | undefined

export const towarzystwaUbezpieczen: readonly string[] = [
  'Allianz',
  'Balcia',
  'BNP Paribas Cardif',
  'Compensa',
  'Ergo Hestia',
  'Generali',
  'Inter',
  'InterRisk',
  'Link4',
  'MetLife',
  'MTU',
  'NN',
  'Pocztowe TUW',
  'Proama',
  'PZU',
  'Saltus',
  'Signal Iduna',
  'Trasti',
  'TUZ',
  'Uniqa',
  'Unum',
  'Warta',
  'Wiener',
]

/** The choice that lets the user type another insurer. It is never stored. */
export const opcjaInne = '__inne__'

/** Other spellings by insurer key. Those with a legal form in them never match a key, but the pickers search them. */
const aliasyTowarzystw = new Map([
  ['allianz', ['alianz', 'allianz polska', 'tu allianz']],
  ['ergo hestia', ['hestia', 'ergo', 'stu ergo hestia']],
  ['signal iduna', ['signal induna', 'signal']],
  ['wiener', ['vienna', 'vienna life', 'wiener tu']],
  ['nn', ['nationale nederlanden', 'nn zycie', 'nn życie', 'nn nationale nederlanden']],
  ['pzu', ['pzu zycie', 'pzu życie', 'pzu sa', 'powszechny zakład ubezpieczeń', 'powszechny zaklad ubezpieczen']],
  ['warta', ['warta sa', 'tuir warta', 'warta zycie']],
  ['generali', ['generali zycie']],
  ['uniqa', ['uniqa zycie']],
  ['compensa', ['compensa zycie']],
  ['link4', ['link 4']],
  ['pocztowe tuw', ['tuw pocztowe', 'pocztowe']],
  ['interrisk', ['interrisk vig']],
  ['bnp paribas cardif', ['cardif']],
  ['metlife', ['metlife polska']],
])

const keyBySpelling = new Map([
  ...towarzystwaUbezpieczen.map((name) => [name.toLowerCase(), name.toLowerCase()] as const),
  ...[...aliasyTowarzystw].flatMap(([key, spellings]) => spellings.map((spelling) => [spelling, key] as const)),
])

const legalForms =
  /(?<![\p{L}\d])(?:s *a|spółka akcyjna|tu|tuir|towarzystwo ubezpiecze[ńn]|i reasekuracji)(?![\p{L}\d])/gu

/** What stands beside the name of an insurer on his policies. For others it may be the name. */
const wordsAround =
  /(?<!\p{L})(?:(?:na )?(?:życie|zycie)|polska|stu|t u|tun[żz](?:ir)?|tuw|wzajemnych|sopockie|ubezpieczenia|vig|vienna insurance group)(?!\p{L})/gu

/** One key for all spellings: "TU Allianz Polska S.A." and "alianz" are both "allianz". */
export function normalizujTowarzystwo(name: Text): string {
  const words = (name ?? '').toLowerCase().replace(/[.,"„”-]/g, ' ')
  const spelling = oczyscTekst(words.replace(legalForms, ' '))
  return keyBySpelling.get(spelling) ?? keyBySpelling.get(oczyscTekst(spelling.replace(wordsAround, ' '))) ?? spelling
}

export function aliasyTowarzystwa(key: string): readonly string[] {
  return aliasyTowarzystw.get(key) ?? []
}

export function toSamoTowarzystwo(a: Text, b: Text): boolean {
  const key = normalizujTowarzystwo(a)
  return key !== '' && key === normalizujTowarzystwo(b)
}

/** The spellings in which an insurer's name was written, the commonest first, on a tie the shortest. */
export function pisownieTowarzystwa(names: readonly string[]): string[] {
  const counts = new Map<string, number>()
  for (const name of names) counts.set(name, (counts.get(name) ?? 0) + 1)
  return [...counts]
    .sort(([a, timesA], [b, timesB]) => timesB - timesA || a.length - b.length)
    .map(([spelling]) => spelling)
}

/** The agent's own names as typed, then the built-in ones that are not among them. */
export function listaTowarzystw(ownNames?: Text): string[] {
  const own = splitListText(ownNames, { keepRepeats: true })
  const taken = new Set(own.map((name) => name.toLowerCase()))
  return [...own, ...towarzystwaUbezpieczen.filter((name) => !taken.has(name.toLowerCase()))]
}

/** As people write it: "PZU, Warta i Generali". The same word also stands within names. */
const wordsBetweenNames = / (?:i|oraz) (?!reasekuracji)/gi

/** The insurers of a distributor's profile. An approved needs analysis leaves only their text, not the list. */
export function listaTowarzystwIdd(idd: ProfilIdd | null | undefined): string[] {
  if (!idd?.towarzystwaLista?.length) return splitListText(idd?.towarzystwa?.replace(wordsBetweenNames, ', '))
  return [...new Set(idd.towarzystwaLista.map((name) => name.trim()).filter(Boolean))]
}
