/*
 * Recognises first names, Polish and foreign, in order to greet a client, to pick Polish names out
 * of a text and to notice a title that belongs to the other sex. The plain word lists are expanded
 * once, when the module loads, into sets that hold each name beside its folded spellings, so a
 * later lookup is a single set test on a lower-case word. Greeting rules out firms first and then
 * prefers Polish names to other known ones, while the search in a text consults the Polish set
 * alone.
 */
import { foldAccents } from '../texts/foldText'
import { withPlainApostrophes } from '../texts/latinLetters'
import { herTitles, hisTitles } from './everydayNames'
import { foldName, spellingsOf } from './nameSpelling'

/**
 * Names stand in lower case, with no blank before the first or behind the last. The split in
 * `spelled` would make an empty name of such a blank; an empty text would then match it in
 * `findFirstNames` and fail at `name[0]`.
 */
const women = `ada adrianna agata agnieszka aleksandra alicja alina amelia aneta anita anna antonina barbara beata
  bogumiła bogusława bożena bronisława cecylia celina dagmara danuta daria dominika dorota edyta eliza elżbieta emilia ewa
  ewelina gabriela genowefa grażyna halina hanna helena honorata ilona irena irmina iwona izabela jadwiga janina joanna
  jolanta józefa judyta julia justyna kamila karolina katarzyna kinga klaudia krystyna lena leokadia lidia lucyna łucja
  magdalena małgorzata maria mariola marlena marta martyna marzena milena mirosława monika natalia nina oliwia patrycja
  paulina regina renata sandra stanisława stefania sylwia teresa urszula wanda weronika wiesława wiktoria wioletta zdzisława
  zofia zuzanna żaneta`

/**
 * Being listed here also ranks a name: with "werner" among these instead of `otherMen`, "WERNER
 * ANNA" would be greeted as Werner, because both would count as Polish and the first would win.
 */
const men = `adam adrian aleksander andrzej antoni arkadiusz artur bartosz bogdan bogusław bolesław cezary czesław damian
  daniel dariusz dawid dominik edward emil eugeniusz franciszek gabriel grzegorz henryk hubert ignacy ireneusz jacek jakub
  jan janusz jarosław jerzy józef julian kacper kamil karol kazimierz konrad krystian krzysztof leszek łukasz maciej marcin
  marek marian mariusz mateusz michał mieczysław mikołaj mirosław norbert oskar patryk paweł piotr przemysław radosław rafał
  robert roman ryszard sebastian sławomir stanisław stefan sylwester szymon tadeusz tomasz wacław waldemar wiesław wiktor
  witold władysław włodzimierz wojciech zbigniew zdzisław zenon zygmunt`

/** Short ones, and those of clients from elsewhere. What is a word of Polish too, such as "Inna" or "Sam", is left out. */
const otherWomen = `maja iga nadia lena angela anja birgit brigitte christa christina christine claudia daniela diana elisabeth elke
  erika eva franziska gabriele gerda gertrud gisela heike helga ingrid jutta karin katharina kerstin laura manuela
  margarete marion martina michaela nadine nicole petra renate sabine silke simone sophie stefanie susanne tanja
  ulrike ursula ute alice barbara catherine charlotte dorothy elizabeth emma helen jane janet jennifer jessica julie
  karen linda lisa margaret mary michelle nancy olivia pamela patricia rachel rebecca ruth sarah susan victoria
  oksana olena ołena elena olha olga iryna irina nataliia natalija nataliya tetiana tatiana tetjana yuliia julija
  yuliya svitlana switłana swietłana liudmyla ludmyła ludmiła halyna hałyna nadiia nadija mariia marija mariya
  anastasiia anastasija kateryna viktoriia wiktorija sofiia sofija larysa valentyna walentyna yana jana lenka
  kateřina věra alena lucie veronika jaroslava jitka michala zuzana katarína marie jeanne françoise monique nathalie
  isabelle sylvie céline carmen isabel dolores cristina giulia francesca chiara paola giovanna lucia silvia
  valentina annemarie marieke anneke ioana mihaela andreea erzsébet katalin ágnes zsuzsanna judit krisztina szilvia
  олена оксана ольга ірина наталія тетяна юлія світлана людмила галина надія марія анастасія катерина вікторія софія лариса
  валентина яна анна ганна христина алла ελένη κατερίνα βασιλική fatma ayşe emine hatice zeynep meryem doris hildegard melanie deborah emily`

/**
 * The apostrophe in "в'ячеслав" has to be the plain one, as `greetedBy` makes apostrophes plain
 * before it looks a word up.
 */
const otherMen = `alexander andreas christian dieter dirk florian franz friedrich gerhard günter günther hans harald heinrich heinz
  helmut herbert hermann holger horst jens joachim johann johannes jonas jörg josef jürgen karl klaus kurt lars
  lukas manfred markus martin matthias maximilian michael oliver otto patrick paul peter philipp rainer ralf
  reinhard rolf rudolf rüdiger stephan sven thomas thorsten tobias ulrich uwe volker walter werner wilhelm wolfgang
  alan andrew anthony benjamin brian charles christopher david edward eric george gregory harry henry jack james
  john jonathan joseph joshua kenneth kevin mark matthew nicholas philip richard robert ronald samuel stephen steven
  timothy william oleksandr ołeksandr aleksandr volodymyr wołodymyr vladimir władimir serhii serhij siergiej sergey
  sergiy andrii andrij andriy dmytro dmitrij dmitry yurii jurij yuriy vasyl wasyl mykola mykoła nikolaj ivan iwan
  oleh ołeh oleg ihor igor taras bohdan mykhailo mychajło maksym vitalii witalij yevhen jewhen petro pavlo pawło
  stepan ostap anatolii anatolij ruslan artem denys jiří petr pavel tomáš jaroslav miroslav františek zdeněk václav
  lukáš ondřej vojtěch milan ján jozef štefan jean pierre jacques philippe alain bernard françois andré nicolas
  christophe olivier julien guillaume josé antonio manuel francisco juan javier carlos miguel luis pedro pablo
  sergio jorge alberto fernando giuseppe giovanni mario luigi francesco angelo vincenzo salvatore paolo marco
  roberto stefano alessandro lorenzo matteo pieter willem hendrik johan gerrit jeroen sander joost wouter ioan
  gheorghe vasile constantin nicolae mihai andrei alexandru cristian florin lászló istván józsef zoltán ferenc
  sándor gábor attila gergő balázs tamás andrás péter георги димитър николай петър христо стоян γιώργος δημήτρης
  олександр володимир сергій андрій дмитро юрій василь микола іван олег ігор тарас богдан михайло максим віталій євген петро
  павло степан остап анатолій руслан артем денис роман ярослав григорій в'ячеслав νίκος κώστας γιάννης χρήστος παναγιώτης βασίλης mehmet mustafa ahmet hüseyin hasan ibrahim osman yusuf murat`

/** In each spelling by which names are compared: people often type without accents. */
function spelled(names: string): Set<string> {
  // "jürgen" goes in as itself, with its dots behind the "u", and as "juergen" and "jurgen". Where
  // a name has no accents these are all equal, and the set keeps one.
  return new Set(names.split(/\s+/).flatMap((name) => [name, foldName(name), ...spellingsOf(foldName(name))]))
}

export const polishFirstNames: ReadonlySet<string> = spelled(`${women} ${men}`)
/**
 * Kept apart by sex for `isTitleOfOther`. "andrea" is added to the common names alone, so it
 * speaks neither for nor against a title.
 */
const hers = spelled(`${women} ${otherWomen}`)
const his = spelled(`${men} ${otherMen}`)

/** In lower case. */
export const commonFirstNames: ReadonlySet<string> = new Set([...hers, ...his, 'andrea'])

/** "Frau Weiß" is no Jürgen Weiß. */
export function isTitleOfOther(title: string, names: readonly string[]): boolean {
  const isHis = hisTitles.test(title)
  // A title that tells no sex, such as "dr", contradicts nobody.
  if (!isHis && !herTitles.test(title)) return false
  const [own, others] = isHis ? [his, hers] : [hers, his]
  // One name of the title's own sex settles it, whatever else is there: "frau" with "maria" and
  // "jan" gives false. So do names that neither set knows; "frau" with "jürgen" and "weiß" gives
  // true.
  return !names.some((name) => own.has(name)) && names.some((name) => others.has(name))
}

/** "sp. z o.o.", "S.C." and the like, once their dots are gone. */
const legalForm =
  /(?:^|\s)(?:sp|spj|spk|spp|ska|sa|sc|spolka|oo|phu|fhu|puh|pphu|ppuh|fuh|zphu|gmbh|ohg|ltd|llc|plc|inc|sro|kft|srl|sarl|eood|ood)(?:\s|$)/

/** How a firm's name begins, such as "Piekarnia", "Hurtownia" or "Auto-Serwis". No first name does. */
const trade =
  /^(?:\p{L}+(?:[jlrw]nia|nictwo|izacja|logia)|agencja|apteka|auto|bank|bar|biuro|centrum|firma|fryzjer|fundacja|gabinet|gmina|gospoda|gospodarstwo|grupa|hotel|instytut|kancelaria|karczma|klinika|klub|osp|osrodek|pizzeria|parafia|pensjonat|przedsiebiorstwo|przedszkole|przychodnia|restauracja|salon|serwis|sklep|spoldzielnia|stacja|stowarzyszenie|studio|szkola|tartak|transport|urzad|uslugi|warsztat|wspolnota|zaklad|zespol)(?![\p{L}\d])/u

export function isFirm(name: string): boolean {
  // Both patterns are in small letters without accents, hence the folding. A trade counts only at
  // the beginning and as a whole word, so "Barbara" is no "bar"; a legal form counts anywhere, and
  // "sp. z o.o." is tested as "sp z oo".
  const folded = foldAccents(name).trim()
  return trade.test(folded) || legalForm.test(folded.replaceAll('.', ''))
}

const title = /^(?:dr|hab|inz|ks|lek|med|mgr|pan|pani|prof)$/
/**
 * Endings that mark a surname, tested without accents: "Kowalska", "Zawadzki", "Adamczyk".
 */
const surname = /(?:[cs]k[ia]|dzk[ia]|icz|czyk|czak)$/
const severalPeople = /[,/&+]|\s(?:i|oraz)\s/

/** By which a person is greeted; a firm has no first name, and a couple no single one. Some have the surname first. */
export function greetedBy(name: string | null | undefined): string {
  if (isFirm(name ?? '')) return ''
  // A hyphen or an apostrophe inside a name does not part it, so "Anna-Maria" remains one word.
  const parts = (name ?? '').match(/\p{L}(?:[\p{L}-]|['’‘`´](?=\p{L}))*/gu) ?? []
  // Initials and titles are dropped, for neither can be a greeting: "dr J. Anna Lis" leaves "Anna"
  // and "Lis".
  const words = parts.filter((word) => word.length > 1 && !title.test(foldAccents(word)))
  // Only the copy that is looked up is changed; the word itself keeps its capitals and its
  // apostrophe for the result.
  const isAmong = (names: ReadonlySet<string>) => (word: string) => names.has(withPlainApostrophes(word.toLowerCase()))
  const known = words.filter(isAmong(commonFirstNames))
  // It takes both signs to make a couple: "Anna i Jan Lis" gets no greeting, while "Jan Maria Lis"
  // has two known names with nothing between them and is greeted as Jan.
  if (known.length > 1 && severalPeople.test(name!)) return ''
  // Matters only if no name is known: then "Kowalska Xenia" and "J. Nowak" give an empty greeting
  // rather than a surname.
  const isSurname = surname.test(foldAccents(words[0])) || /^\P{L}*\p{L}\./u.test(name!)
  // "WERNER ANNA" is Anna.
  const polish = known.filter(isAmong(polishFirstNames))
  // Known names come first, Polish ones ahead of the rest, wherever they stand. Without any, the
  // first word is taken on trust, as "Sinéad" in "Sinéad O'Neill", unless it looks like a surname.
  // With no words left the result is empty.
  const [first = ''] = known.length > 0 || isSurname ? [...polish, ...known] : words
  // Lists from insurers write whole names in capitals.
  if (first !== first.toUpperCase()) return first
  // A letter is raised where no letter precedes it, so "ANNA-MARIA" becomes "Anna-Maria". Behind a
  // Cyrillic letter and an apostrophe it stays small, as in "В’ячеслав". An empty name passes
  // through unchanged.
  return first.toLowerCase().replace(/(?<!\p{L}|\p{Script=Cyrillic}['’‘`´])\p{L}/gu, (letter) => letter.toUpperCase())
}

/** Each Polish name once, capitalised, in the order of the text. Inflected forms are not recognised. */
export function findFirstNames(text: string | null | undefined): string[] {
  // Marks have to go before the lookup, or "anna!" would match nothing. A missing text ends as one
  // empty word, which the set does not hold.
  const words = (text ?? '')
    .toLowerCase()
    .replace(/[^a-ząćęłńóśźż\s]/g, '')
    .split(/\s+/)
  // The set keeps the place of the first mention. A name typed without accents is found but not
  // corrected: "pawel" comes out as "Pawel", and beside "Paweł" it would count as a second name.
  return [...new Set(words)]
    .filter((word) => polishFirstNames.has(word))
    .map((name) => name[0].toUpperCase() + name.slice(1))
}
