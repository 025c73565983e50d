// What the agent's words tell about his manner: his questions, the silence after a price, the phrases he repeats.
import type { Wypowiedz } from './segmenter'
import type { Rozmowca, WpisRozmowy } from './transcript'

export interface MomentCeny {
  /**
   * Start of the entry if the agent talked on, its end if he fell silent; `sekund` is 0 in the
   * first case.
   */
  czas: number
  /** How long it was quiet after the amount. */
  sekund: number
  /**
   * 'agent' stands both for one who talked on and for one who broke the silence himself.
   */
  ktoPierwszy: Rozmowca
  cytat: string
}

export interface ZwrotAgenta {
  nazwa: string
  ile: number
  /** For each minute in which the agent spoke. */
  naMinute: number
  /**
   * First sentence with the phrase, cut to 140 characters.
   */
  przyklad: string
}

export interface PytaniaAgenta {
  wszystkie: number
  otwarte: number
  /**
   * All that are not open, so the two add up to `wszystkie`.
   */
  zamkniete: number
  przykladyOtwartych: string[]
}

/**
 * One decimal place: 2.34 gives 2.3, and 0.25 gives 0.3.
 */
export function doDziesiatych(value: number): number {
  return Math.round(value * 10) / 10
}

/** `\b` knows no Polish letters. */
const wordStart = '(?<![\\p{L}\\d])'
const wordEnd = '(?![\\p{L}\\d])'
const words = (alternatives: string) => `${wordStart}(?:${alternatives})${wordEnd}`

function sentencesOf(text: string): string[] {
  // End marks stay with their sentence, and later pieces begin with a space. Text without a match,
  // such as an empty one, comes back whole.
  return text.match(/[^.!?]+[.!?]*/g) ?? [text]
}

const openWords =
  'co|czego|czym|czemu|jak|jaki|jaka|jakie|jakiego|jakiej|jakim|jakich|dlaczego|kiedy|ile|gdzie|kto|komu|kogo|który|' +
  'która|które|którego|której|skąd|dokąd|opowie|opowiedzieć|wyjaśni'
/**
 * Up to three words may come first: "A proszę powiedzieć, jak…" is open.
 */
const wzorPytaniaOtwartego = new RegExp(`^(?:\\p{L}+[\\s,]+){0,3}(?:${openWords})(?!\\p{L})`, 'iu')
/**
 * Overrules the open word: "Czy wie Pan, ile to kosztuje?" matches through "ile", yet asks for yes
 * or no.
 */
const beginsClosed = /^(?:a\s+)?czy(?!\p{L})/iu
/**
 * Likewise "Jak mówiłem, dobrze?" opens with "jak" but only seeks assent.
 */
const endsClosed = /,\s*(?:tak|prawda|zgadza się|dobrze)\?$/iu
/**
 * The question mark counts: "Jak?" is kept, "Co?" is dropped.
 */
const shortestQuestion = 4
const examplesShown = 3

export function pytaniaAgenta(entries: readonly WpisRozmowy[]): PytaniaAgenta {
  const questions = entries
    .flatMap(({ tekst }) => tekst.match(/[^.!?]+\?/g) ?? [])
    .map((question) => question.trim())
    .filter((question) => question.length >= shortestQuestion)
  const open = questions.filter(
    (question) => wzorPytaniaOtwartego.test(question) && !beginsClosed.test(question) && !endsClosed.test(question),
  )
  return {
    wszystkie: questions.length,
    otwarte: open.length,
    zamkniete: questions.length - open.length,
    przykladyOtwartych: open.slice(0, examplesShown),
  }
}

/**
 * An amount is a number with a currency, a currency word with a period somewhere after it, or
 * "składka" with a number in the same sentence.
 */
const wzorKwoty = new RegExp(
  [
    `\\d[\\d\\s,.]*${words('zł|złotych|złote|pln')}`,
    `${words('złotych|złote')}[^]*${words('miesięcznie|rocznie|kwartalnie|na miesiąc')}`,
    `${words('składka|składki|składkę')}[^.?!]*${wordStart}\\d`,
  ].join('|'),
  'iu',
)
const sentenceWithAmount = /[^.!?]*\d[^.!?]*zł(?:otych)?[^.!?]*[.!?]?/iu
const fewestWordsOn = 3
const longestSilenceMs = 15_000

/** Who spoke first after the agent had named an amount, and how soon. */
export function momentyCeny(
  entries: readonly WpisRozmowy[],
  agent: readonly Wypowiedz[],
  klient: readonly Wypowiedz[],
): MomentCeny[] {
  // `toSorted` copies, so the caller's lists keep their order.
  const byStart = (utterances: readonly Wypowiedz[]) => utterances.toSorted((a, b) => a.start - b.start)
  const [ofAgent, ofClient] = [byStart(agent), byStart(klient)]

  return entries.flatMap((entry): MomentCeny | [] => {
    const { tekst, start, koniec } = entry
    if (!wzorKwoty.test(tekst)) return []
    const sentences = sentencesOf(tekst)
    // Gives -1 when the match spans two sentences, the currency in one and "miesięcznie" in the
    // next. `rest` is then empty and the entry is judged by the silence after it.
    const named = sentences.findIndex((sentence) => wzorKwoty.test(sentence))
    const rest =
      named < 0
        ? ''
        : sentences
            .slice(named + 1)
            .join(' ')
            .trim()
    // Three more words mean that he did not wait for an answer. An empty `rest` splits into one
    // piece, so it does not pass and `named` is valid below.
    if (rest.split(/\s+/).length >= fewestWordsOn) {
      const cytat = `${sentences[named].trim()} ${rest}`.slice(0, 160)
      return { czas: start, sekund: 0, ktoPierwszy: 'agent', cytat }
    }

    // A client who cuts in up to 200 ms early still counts as answering; the negative gap becomes
    // 0 below.
    const client = ofClient.find((utterance) => utterance.start >= koniec - 200)
    // The margin of 300 ms keeps the tail of his own sentence from passing for a new start. With
    // the end at 10,000, the client at 12,500 and the agent at 14,000, the client is first after
    // 2.5 s.
    const himself = ofAgent.find((utterance) => utterance.start > koniec + 300)
    const isClientFirst = !!client && (!himself || client.start <= himself.start)
    const first = isClientFirst ? client : himself
    // A gap of exactly 15 s still counts; after a longer one, or with nobody speaking, there is no
    // moment.
    if (!first || first.start - koniec > longestSilenceMs) return []
    return {
      czas: koniec,
      sekund: Math.max(0, doDziesiatych((first.start - koniec) / 1000)),
      ktoPierwszy: isClientFirst ? 'klient' : 'agent',
      cytat: (sentenceWithAmount.exec(tekst)?.[0] ?? tekst).trim().slice(0, 140),
    }
  })
}

/**
 * Whole words only, so "ok" is not found in "około". The `g` flag is needed to count all uses.
 */
const spoken = (alternatives: string) => new RegExp(`(?<!\\p{L})(?:${alternatives})(?!\\p{L})`, 'giu')

const zwrotyWypelniacze: readonly (readonly [nazwa: string, pattern: RegExp])[] = [
  ['tak naprawdę', /tak naprawdę/giu],
  ['generalnie', spoken('generalnie')],
  ['w sumie', spoken('w sumie')],
  ['jakby', spoken('jakby')],
  ['po prostu', spoken('po prostu')],
  ['wie Pan / wie Pani', spoken('wie pan|wie pani')],
  ['rozumie Pan / rozumie Pani', spoken('rozumie pan|rozumie pani')],
  ['„tak?” na końcu zdania', /,\s*tak\?/giu],
  ['„prawda?” na końcu zdania', /,\s*prawda\?/giu],
  ['„no” na początku zdania', /(?:^|[.!?]\s+)no(?!\p{L})/giu],
  ['okej / OK', spoken('okej|ok|okay')],
  ['właśnie', spoken('właśnie')],
  ['szczerze mówiąc', /szczerze (?:mówiąc|powiedziawszy)/giu],
  ['powiem tak', spoken('powiem (?:tak|szczerze)')],
  ['w zasadzie', spoken('w zasadzie')],
  ['de facto', spoken('de facto')],
  ['w ogóle', spoken('w ogóle')],
  ['że tak powiem', /że tak powiem/giu],
  ['kurczę', spoken('kurczę|kurcze')],
  ['super', spoken('super')],
]
const fewestUses = 4
/**
 * Compared after rounding: 4 uses in 8.8 minutes give 0.5 and stay, 4 in 10 minutes give 0.4 and
 * drop out.
 */
const fewestAMinute = 0.5
const phrasesKept = 4

export function powtarzaneZwroty(entries: readonly WpisRozmowy[], speakingMinutes: number): ZwrotAgenta[] {
  const text = entries.map(({ tekst }) => tekst).join(' ')
  // Trimmed, or no sentence but the first would begin with its first word.
  const sentences = sentencesOf(text).map((sentence) => sentence.trim())
  return zwrotyWypelniacze
    .map(([nazwa, pattern]) => {
      const ile = text.match(pattern)?.length ?? 0
      // `search` starts from the beginning whatever the `g` flag, so the shared patterns carry no
      // position from one sentence to the next.
      const przyklad = sentences.find((sentence) => sentence.search(pattern) >= 0) ?? ''
      return { nazwa, ile, naMinute: doDziesiatych(ile / speakingMinutes), przyklad: przyklad.slice(0, 140) }
    })
    .filter(({ ile, naMinute }) => ile >= fewestUses && naMinute >= fewestAMinute)
    .toSorted((a, b) => b.ile - a.ile)
    .slice(0, phrasesKept)
}
