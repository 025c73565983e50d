import { withPlainApostrophes } from '../texts/latinLetters'
import { foldName, nameWords } from './nameSpelling'

const wordsOf = (text: string) => text.split(/\s+/)

/** Surnames that are also words for what neither asks for anything in an office nor gets letters from it; folded. */
export const timesAndNature: ReadonlySet<string> = new Set(
  wordsOf(`styczen luty marzec kwiecien maj czerwiec lipiec sierpien wrzesien pazdziernik listopad grudzien
  poniedzialek wtorek sroda czwartek piatek sobota niedziela zima wiosna lato mroz burza wiatr
  baran bak bocian bobr borsuk byk dzik golab jelen karp kogut komar kos kot koziol kruk krol kura lis mucha mysz osiol pajak
  ptak rak ryba slon sokol sowa sroka szpak wilk wrobel wrona wydra zaba zajac zuk
  cebula dab grab groch gruszka jagoda kapusta krzak kwiat las lipa malina ogorek pietruszka rosa roza sliwa sosna wisnia
  kamien gora morze piasek rzeka skala woda`),
)

/**
 * Surnames that are heard in many a sentence without naming anybody, folded: "w maju" is no Ewelina Maj, "ma kota" no Jan
 * Kot, and "musiał zapłacić" no Adam Musiał.
 */
export const everydayNames: ReadonlySet<string> = new Set([
  ...timesAndNature,
  ...wordsOf(`krawiec kowal kucharz lekarz malarz murarz piekarz pisarz rolnik rybak ksiadz soltys stolarz szewc wojt zolnierz
  brat dziadek malec maz sasiad syn wnuk czech niemiec polak
  broda glowa gardlo kolano noga reka skora ucho zab
  dom garaz garnek gwozdz kasa korona kula maslo mlot pasek piec pila prawda rada rata rola ser szkoda umowa zagroda zgoda
  bialy czarny czerwony cichy dlugi dobry drogi duzy gruby konieczny krotki maly mily mlody niski nowy prosty stary suchy
  szybki wazny wesoly wolny wysoki zielony zimny
  biala czarna czerwona cicha dluga dobra droga duza gruba konieczna krotka mala mila mloda niska nowa prosta stara sucha
  szybka wazna wesola wolna wysoka zielona zimna
  musial`),
  ...wordsOf(`kurz lang klein gross gut alt jung neu weiss schwarz braun rot grau ernst frei froh hart heiss kalt klar klug krumm
  laut lieb recht reich scharf schnell stark still stolz streng treu voll wild wohl zart ganz
  price young long short small little best black white brown green gray grey good rich poor sharp strong strange swift wise
  wild noble french english church cash case close cook cross day early fair fast field fine flood ford free frost gold grant
  hall hill holiday home house hope hunt joy key keen kind king lane law light love major may mills miles moon new north page
  park past power powers quick read rose rush short shore silver snow speed spring steel stone storm summers town walker wall
  ward waters way weeks wells west winter wood woods worth`),
  ...['grün', 'kühn', 'schön', 'süß', 'früh'].map(foldName),
])

/** In German each noun has a capital letter: "im Winter", "Sturm in Köln". */
export const germanNouns: ReadonlySet<string> = new Set([
  ...wordsOf(`bach bauer baum berg blume bock brand busch engel feld fischer fuchs garten hahn hammer herbst hof horn kaiser kern
  koch kraft krebs mai maurer mond montag freitag sonntag nagel rat reiter richter ritter rose schneider sommer stein stern
  sturm vogel wald winter wolf zimmermann`),
  ...['jäger', 'könig', 'schäfer', 'gärtner'].map(foldName),
])

/** A Cyrillic one is followed by its other spelling. */
export const hisTitles =
  /^(?:pan(?:a|em|u)?|herrn?|mr|monsieur|senor|signore?|meneer|domnul|gospodin|kyrios)(?=$|\u034f)/
export const herTitles = /^(?:pania?|frau|mrs|ms|miss|madame|senora|signora|mevrouw|doamna|gospozha|kyria)(?=$|\u034f)/

/** How a client is spoken of, folded: "pan", "pani", "panu", "Frau", "Dr". */
export const titles = new RegExp(`${hisTitles.source}|${herTitles.source}|^(?:panstw(?:o|a|u|em)|dr|prof)$`)

/** No sentence ends behind "Dr." or "Mr." */
const dotBehindTitle = /(?<=(?<!\p{L})(?:dr|prof|mrs?|ms))\.(?=\s)/giu

/** A capital letter behind these makes nobody of a day, a month or a street: "w Piątek", "oferta na Dom", "3 Maja 12". */
const noNameBehind = /(?:\d|(?<!\p{L})(?:na|po|we?))\s+$/iu

export interface SaidWord {
  word: string
  /** As `foldName` writes it. */
  said: string
  isCapital: boolean
  isFirst: boolean
  /** With no mark between this word and the one before. */
  isJoined: boolean
  /** Surely a name: behind "pan", or with a capital letter in mid-sentence. */
  isName: boolean
}

export function markNames(text: string): SaidWord[] {
  const plain = withPlainApostrophes(text).replace(dotBehindTitle, ' ')
  const found = [...plain.matchAll(nameWords)]
  return found.map(({ 0: word, index }, place) => {
    const isCapital = /^\p{Lu}/u.test(word)
    const before = plain.slice(0, index)
    const isFirst = !/[^\s.!?:]\s*$/.test(before)
    const isTitled = titles.test(foldName(found[place - 1]?.[0]))
    const isName = isTitled || (isCapital && !isFirst && !noNameBehind.test(before))
    return { word, said: foldName(word), isCapital, isFirst, isJoined: /\p{L}\s+$/u.test(before), isName }
  })
}
