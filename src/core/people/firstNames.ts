import { foldAccents } from '../texts/foldText'

const women = `ada adrianna agata agnieszka aleksandra alicja alina amelia aneta anita anna antonina barbara beata
  bogumiła bogusława bożena bronisława cecylia celina dagmara danuta daria dominika dorota edyta eliza elżbieta emilia ewa
  ewelina gabriela genowefa grażyna halina hanna helena honorata ilona irena irmina iwona izabela jadwiga janina joanna
  jolanta józefa judyta julia justyna kamila karolina katarzyna kinga klaudia krystyna lena leokadia lidia lucyna łucja
  magdalena małgorzata maria mariola marlena marta martyna marzena milena mirosława monika natalia nina oliwia patrycja
  paulina regina renata sandra stanisława stefania sylwia teresa urszula wanda weronika wiesława wiktoria wioletta zdzisława
  zofia zuzanna żaneta`

const men = `adam adrian aleksander andrzej antoni arkadiusz artur bartosz bogdan bogusław bolesław cezary czesław damian
  daniel dariusz dawid dominik edward emil eugeniusz franciszek gabriel grzegorz henryk hubert ignacy ireneusz jacek jakub
  jan janusz jarosław jerzy józef julian kacper kamil karol kazimierz konrad krystian krzysztof leszek łukasz maciej marcin
  marek marian mariusz mateusz michał mieczysław mikołaj mirosław norbert oskar patryk paweł piotr przemysław radosław rafał
  robert roman ryszard sebastian sławomir stanisław stefan sylwester szymon tadeusz tomasz wacław waldemar wiesław wiktor
  witold władysław włodzimierz wojciech zbigniew zdzisław zenon zygmunt`

/** In lower case. People often type without Polish letters, so those names stand in both spellings. */
export const commonFirstNames: ReadonlySet<string> = new Set(
  `${women} ${men}`.split(/\s+/).flatMap((name) => [name, foldAccents(name)]),
)

/** "sp. z o.o.", "S.C." and the like, once their dots are gone. */
const legalForm = /(?:^|\s)(?:sp|spj|spk|spp|ska|sa|sc|spolka|oo|phu|fhu|puh|pphu|ppuh|fuh|zphu)(?:\s|$)/

/** How a firm's name begins, such as "Piekarnia", "Hurtownia" or "Auto-Serwis". No first name does. */
const trade =
  /^(?:\p{L}+(?:[jlrw]nia|nictwo|izacja|logia)|agencja|apteka|auto|bank|bar|biuro|centrum|firma|fryzjer|fundacja|gabinet|gmina|gospoda|gospodarstwo|grupa|hotel|instytut|kancelaria|karczma|klinika|klub|osp|osrodek|pizzeria|parafia|pensjonat|przedsiebiorstwo|przedszkole|przychodnia|restauracja|salon|serwis|sklep|spoldzielnia|stacja|stowarzyszenie|studio|szkola|tartak|transport|urzad|uslugi|warsztat|wspolnota|zaklad|zespol)(?![\p{L}\d])/u

function isFirm(name: string): boolean {
  const folded = foldAccents(name).trim()
  return trade.test(folded) || legalForm.test(folded.replaceAll('.', ''))
}

const title = /^(?:dr|hab|inz|ks|lek|med|mgr|pan|pani|prof)$/
const surname = /(?:[cs]k[ia]|dzk[ia]|icz|czyk|czak)$/
const severalPeople = /[,/&+]|\s(?:i|oraz)\s/

/** By which a person is greeted; a firm has no first name, and a couple no single one. Some have the surname first. */
export function greetedBy(name: string | null | undefined): string {
  if (isFirm(name ?? '')) return ''
  const words = (name ?? '').split(/[^\p{L}-]+/u).filter((word) => word.length > 1 && !title.test(foldAccents(word)))
  const known = words.filter((word) => commonFirstNames.has(word.toLowerCase()))
  if (known.length > 1 && severalPeople.test(name!)) return ''
  const isSurname = surname.test(foldAccents(words[0])) || /^\P{L}*\p{L}\./u.test(name!)
  const [first = ''] = known.length > 0 || isSurname ? known : words
  // Lists from insurers write whole names in capitals.
  if (first !== first.toUpperCase()) return first
  return first.toLowerCase().replace(/(?<!\p{L})\p{L}/gu, (letter) => letter.toUpperCase())
}

/** Each name once, capitalised, in the order of the text. Inflected forms are not recognised. */
export function findFirstNames(text: string | null | undefined): string[] {
  const words = (text ?? '')
    .toLowerCase()
    .replace(/[^a-ząćęłńóśźż\s]/g, '')
    .split(/\s+/)
  return [...new Set(words)]
    .filter((word) => commonFirstNames.has(word))
    .map((name) => name[0].toUpperCase() + name.slice(1))
}
