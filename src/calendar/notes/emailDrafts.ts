// A few notes about what a client should be told become an e-mail in two styles.
import { aiLanguageRule } from '@/core/ai/aiText'
import { findFirstNames } from '@/core/people/firstNames'
import { mailtoLink } from '@/core/texts/links'
import { resolveRelativeDates } from '@/core/time/resolveRelativeDates'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { callAiGateway } from '@/platform/aiGateway'
import { AiRefusal } from '@/platform/aiRefusal'
import { buildClientEmailPrompt } from '@/voice/prompts/buildClientEmailPrompt'
import { longPolishDate } from './noteAnalysis'

export interface EmailDrafts {
  formal: string
  casual: string
}

const shortestSource = 5
const patienceMs = 90_000

const places = {
  panel: {
    tooShortKey: 'notes.errorEnterContent',
    withNames: (names: string) => `Wykryte imiona w tekście: ${names}. Użyj ich w treści maila zamiast [Imię Klienta].`,
    withoutNames: 'Nie wykryto imion — zostaw [Imię Klienta] jako placeholder.',
  },
  window: {
    tooShortKey: 'notes.errorEmailNoContent',
    withNames: (names: string) => `Wykryte imiona: ${names}. Użyj ich w mailu.`,
    withoutNames: 'Nie wykryto imion — zostaw [Imię Klienta].',
  },
}

/** The note editor's panel, or the window of the notes screen. */
export type EmailPlace = keyof typeof places

export function isEnoughForEmail(source: string): boolean {
  return source.trim().length >= shortestSource
}

function emailPrompt(source: string, place: EmailPlace, now: Date): string {
  const names = findFirstNames(source).join(', ')
  return buildClientEmailPrompt({
    resolvedText: resolveRelativeDates(source, now),
    namesHint: names ? places[place].withNames(names) : places[place].withoutNames,
    todayStr: longPolishDate(now),
    langRule: aiLanguageRule(),
  })
}

function readDrafts(answer: string | null): EmailDrafts | null {
  const { formal, casual } = JSON.parse(answer ?? '{}') ?? {}
  return [formal, casual].every((text) => typeof text === 'string' && text.trim()) ? { formal, casual } : null
}

/** Null when there are no drafts; the person has then been told why. */
export async function requestEmailDrafts(
  source: string,
  place: EmailPlace,
  setAiToast: SetToast,
  now = new Date(),
): Promise<EmailDrafts | null> {
  function fail(messageKey: string) {
    setAiToast({ type: 'error', message: translate(messageKey) })
    return null
  }

  if (!isEnoughForEmail(source)) return fail(places[place].tooShortKey)
  try {
    const options = { expectJson: true, temperature: 0.2, signal: AbortSignal.timeout(patienceMs) }
    const drafts = readDrafts(await callAiGateway(emailPrompt(source, place, now), options))
    if (!drafts) return fail('notes.errorAiParse')
    setAiToast({ type: 'success', message: translate('notes.toastEmailDone') })
    return drafts
  } catch (error) {
    if (error instanceof AiRefusal) return null
    console.error('[KELVO AI] Nie udało się zredagować e-maila:', error)
    return fail('notes.errorAiConnect')
  }
}

/** "Temat: …", "Subject: …", "Objet : …": the draft is in the language of the interface. */
const subjectLine = /^(?:temat:\s*|\p{L}+[^\S\n]?:[^\S\n]*(?=\S))([^\n]*)\n\s*(.*)$/isu

/** Hands a draft to the mail program, its first line as the subject. */
export function draftMailLink(draft: string): string {
  const [, subject = '', body = draft] = subjectLine.exec(draft) ?? []
  return mailtoLink('', { subject: subject.trim(), body })
}
