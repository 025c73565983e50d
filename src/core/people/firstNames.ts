import { foldAccents } from '../texts/foldText'
import { foldName, spellingsOf } from './nameSpelling'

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

/** Short ones, and those of clients from elsewhere. What is a word of Polish too, such as "Inna" or "Sam", is left out. */
const others = `maja iga nadia lena
  alexander andrea andreas angela anja birgit brigitte christa christian christina christine claudia daniela
  diana dieter dirk doris elisabeth elke erika eva florian franz franziska friedrich gabriele gerda gerhard gertrud gisela
  günter günther hans harald heike heinrich heinz helga helmut herbert hermann hildegard holger horst ingrid jens joachim
  johann johannes jonas jörg josef jürgen jutta karin karl katharina kerstin klaus kurt lars laura lukas manfred manuela
  margarete marion markus martin martina matthias maximilian melanie michael michaela nadine nicole oliver otto patrick paul
  peter petra philipp rainer ralf reinhard renate rolf rudolf rüdiger sabine silke simone sophie stefanie stephan susanne
  sven tanja thomas thorsten tobias ulrich ulrike ursula ute uwe volker walter werner wilhelm wolfgang
  alan alice andrew anthony barbara benjamin brian catherine charles charlotte christopher david deborah dorothy edward
  elizabeth emily emma eric george gregory harry helen henry jack james jane janet jennifer jessica john jonathan joseph
  joshua julie karen kenneth kevin linda lisa margaret mark mary matthew michelle nancy nicholas olivia pamela patricia
  philip rachel rebecca richard robert ronald ruth samuel sarah stephen steven susan timothy victoria william
  oleksandr ołeksandr aleksandr volodymyr wołodymyr vladimir władimir serhii serhij siergiej sergey sergiy andrii andrij
  andriy dmytro dmitrij dmitry yurii jurij yuriy vasyl wasyl mykola mykoła nikolaj ivan iwan oleh ołeh oleg ihor igor taras
  bohdan mykhailo mychajło maksym vitalii witalij yevhen jewhen petro pavlo pawło stepan ostap anatolii anatolij ruslan
  artem denys oksana olena ołena elena olha olga iryna irina nataliia natalija nataliya tetiana tatiana tetjana yuliia
  julija yuliya svitlana switłana swietłana liudmyla ludmyła ludmiła halyna hałyna nadiia nadija mariia marija mariya
  anastasiia anastasija kateryna viktoriia wiktorija sofiia sofija larysa valentyna walentyna yana
  jiří petr pavel tomáš jaroslav miroslav františek zdeněk václav lukáš ondřej vojtěch milan ján jozef štefan jana lenka
  kateřina věra alena lucie veronika jaroslava jitka michala zuzana katarína
  jean pierre jacques philippe alain bernard françois andré nicolas christophe olivier julien guillaume marie jeanne
  françoise monique nathalie isabelle sylvie céline
  josé antonio manuel francisco juan javier carlos miguel luis pedro pablo sergio jorge alberto fernando carmen isabel
  dolores cristina giuseppe giovanni mario luigi francesco angelo vincenzo salvatore paolo marco roberto stefano alessandro
  lorenzo matteo giulia francesca chiara paola giovanna lucia silvia valentina
  pieter willem hendrik johan gerrit jeroen sander joost wouter annemarie marieke anneke
  ioan gheorghe vasile constantin nicolae mihai andrei alexandru cristian florin ioana mihaela andreea
  lászló istván józsef zoltán ferenc sándor gábor attila gergő balázs tamás andrás péter erzsébet katalin ágnes zsuzsanna
  judit krisztina szilvia
  георги димитър николай петър христо стоян
  γιώργος δημήτρης νίκος κώστας γιάννης χρήστος παναγιώτης βασίλης ελένη κατερίνα βασιλική
  mehmet mustafa ahmet hüseyin hasan ibrahim osman yusuf murat fatma ayşe emine hatice zeynep meryem`

const polishFirstNames = new Set(`${women} ${men}`.split(/\s+/).flatMap((name) => [name, foldAccents(name)]))

/** In lower case, and in each spelling by which names are compared: people often type without accents. */
export const commonFirstNames: ReadonlySet<string> = new Set([
  ...polishFirstNames,
  ...others.split(/\s+/).flatMap((name) => [name, foldName(name), ...spellingsOf(foldName(name))]),
])

/** "sp. z o.o.", "S.C." and the like, once their dots are gone. */
const legalForm =
  /(?:^|\s)(?:sp|spj|spk|spp|ska|sa|sc|spolka|oo|phu|fhu|puh|pphu|ppuh|fuh|zphu|gmbh|ohg|ltd|llc|plc|inc|sro|kft|srl|sarl|eood|ood)(?:\s|$)/

/** How a firm's name begins, such as "Piekarnia", "Hurtownia" or "Auto-Serwis". No first name does. */
const trade =
  /^(?:\p{L}+(?:[jlrw]nia|nictwo|izacja|logia)|agencja|apteka|auto|bank|bar|biuro|centrum|firma|fryzjer|fundacja|gabinet|gmina|gospoda|gospodarstwo|grupa|hotel|instytut|kancelaria|karczma|klinika|klub|osp|osrodek|pizzeria|parafia|pensjonat|przedsiebiorstwo|przedszkole|przychodnia|restauracja|salon|serwis|sklep|spoldzielnia|stacja|stowarzyszenie|studio|szkola|tartak|transport|urzad|uslugi|warsztat|wspolnota|zaklad|zespol)(?![\p{L}\d])/u

export function isFirm(name: string): boolean {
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

/** Each Polish name once, capitalised, in the order of the text. Inflected forms are not recognised. */
export function findFirstNames(text: string | null | undefined): string[] {
  const words = (text ?? '')
    .toLowerCase()
    .replace(/[^a-ząćęłńóśźż\s]/g, '')
    .split(/\s+/)
  return [...new Set(words)]
    .filter((word) => polishFirstNames.has(word))
    .map((name) => name[0].toUpperCase() + name.slice(1))
}
