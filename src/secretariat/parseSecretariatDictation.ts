// Reads a whole matter from one dictated sentence, by word lists and without a model.
import { foldAccents, foldForMatch } from '@/core/texts/foldText'
import type { Lead } from '@/core/records/lead'
import type { OfficeTaskPriority, RequestUrgency } from '@/core/records/secretariat'
import { section } from '@/core/texts/text'
import { capitalizeFirst } from '@/core/texts/textTools'
import {
  type AskedKind,
  calmKeywords,
  containsKeyword,
  leadInPhrases,
  requestKindBadges,
  requestKindKeywords,
  urgentKeywords,
} from './requestVocabulary'
import { findBestPersonMatch, findNamedClient } from './namedPeople'

const inWords = section('sek.dyktowanieSprawy')

/** With the words by which the person's own language is answered. */
const urgentWords = () => [...urgentKeywords, foldForMatch(inWords('pilne'))]
const calmWords = () => [...calmKeywords, foldForMatch(inWords('bezPospiechu'))]

interface Context {
  bosses?: readonly { bossUid: string; bossName?: string; bossEmail?: string }[]
  assistants?: readonly { assistantUid: string; assistantName?: string; assistantEmail?: string }[]
  leads?: readonly (Pick<Lead, 'id'> & Partial<Pick<Lead, 'name' | 'clientType' | 'contactPerson' | 'managerName'>>)[]
}

export interface SecretariatDictationResult {
  /** The sentence without its address and its urgency. */
  content: string
  /** What was recognised, in words. */
  matched: string[]
  bossUid?: string
  assistantUid?: string
  leadId?: string
  kind?: AskedKind
  urgency?: RequestUrgency
  priority?: OfficeTaskPriority
}

export function parseSecretariatDictation(
  dictated = '',
  { bosses = [], assistants = [], leads = [] }: Context = {},
): SecretariatDictationResult {
  const folded = foldForMatch(dictated)
  if (!folded) return { content: '', matched: [] }

  // "Jak najszybciej" is not Jakub.
  const named = [...urgentWords(), ...calmWords()].reduce(withoutPhrase, dictated.normalize('NFC'))
  const boss = findBestPersonMatch(
    named,
    bosses.map(({ bossUid, bossName, bossEmail }) => ({ id: bossUid, name: bossName || bossEmail })),
  )
  const assistant = findBestPersonMatch(
    named,
    assistants.map((one) => ({ id: one.assistantUid, name: one.assistantName || one.assistantEmail })),
  )
  const lead = findNamedClient(named, leads)
  const kind = requestKindKeywords.find(([, phrases]) => containsKeyword(folded, phrases))?.[0]
  const haste = hasteOf(folded)

  return {
    content: contentOf(dictated, (boss ?? assistant)?.name),
    matched: [
      boss && inWords('odbiorca', { kto: boss.name }),
      assistant && inWords('dla', { kto: assistant.name }),
      lead && inWords('klient', { kto: lead.name }),
      kind && inWords('rodzaj', { rodzaj: requestKindBadges[kind].label() }),
      haste?.label,
    ].filter((label) => !!label) as string[],
    ...(boss && { bossUid: boss.id }),
    ...(assistant && { assistantUid: assistant.id }),
    ...(lead && { leadId: lead.id }),
    ...(kind && { kind }),
    ...(haste && { urgency: haste.urgency, priority: haste.priority }),
  }
}

/** "Nie pilne" holds the word "pilne" and means the opposite. */
function hasteOf(folded: string) {
  const withoutCalm = calmWords().reduce((text, phrase) => text.replaceAll(phrase, '|'), folded)
  if (containsKeyword(withoutCalm, urgentWords()))
    return { urgency: 'urgent', priority: 'urgent', label: inWords('pilne') } as const
  if (withoutCalm === folded) return null
  return { urgency: 'fyi', priority: 'low', label: inWords('bezPospiechu') } as const
}

/** Same length as the text, so that what is found in it can be cut from the text. */
function foldInPlace(text: string): string {
  return text.replace(/[^ -~]/g, (character) => foldAccents(character)[0] ?? ' ').toLowerCase()
}

/** Leaves the other words as they were dictated. */
function withoutPhrase(text: string, phrase: string): string {
  const found = [...foldInPlace(text).matchAll(new RegExp(asPattern(phrase), 'g'))]
  return found.reduceRight(
    (rest, { 0: { length }, index }) => `${rest.slice(0, index)} ${rest.slice(index + length)}`,
    text,
  )
}

const asPattern = (phrase: string) => phrase.replaceAll(' ', String.raw`\s+`)
const leadIn = `(?:${leadInPhrases.map(asPattern).join('|')})(?![a-z0-9])`
const pauseAfter = String.raw`\s*[,:–—-]?`

function contentOf(dictated: string, recipient = ''): string {
  let text = tidy(dictated.normalize('NFC'))
  const cut = (pattern: string) => {
    const found = new RegExp(pattern).exec(foldInPlace(text))
    if (found) text = tidy(text.slice(0, found.index) + text.slice(found.index + found[0].length))
  }

  const [firstName] = foldForMatch(recipient).split(' ')
  if (firstName.length >= 3) {
    const stem = firstName.slice(0, Math.max(3, firstName.length - 1))
    cut(String.raw`^(?:${leadIn}\s+)?${stem}[a-z0-9]*${pauseAfter}`)
  }
  cut(`^${leadIn}${pauseAfter}`)
  const endsCalmly = () => calmWords().some((phrase) => new RegExp(ending(phrase)).test(foldInPlace(text)))
  for (const phrase of urgentWords()) if (!endsCalmly()) cut(ending(phrase))
  for (const phrase of calmWords()) cut(ending(phrase))
  return capitalizeFirst(text)
}

function ending(phrase: string): string {
  return String.raw`(?:[,;]\s*)?(?<![a-z0-9])${asPattern(phrase)}\s*[.!]?$`
}

function tidy(text: string): string {
  return text.trim().replace(/^[,;.:\s]+/, '')
}
