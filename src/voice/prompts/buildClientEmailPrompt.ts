/*
 * Builds the prompt that turns an agent's notes into one client e-mail in two styles. The notes
 * pass through `saidWords` and stand in quotes near the top, followed by the line about names, the
 * accuracy rules, the lesser rules and the shape of the answer. Nothing is sent from here: the
 * function only returns text, and the caller has to read the JSON that the model gives back.
 */
import { saidWords } from '@/core/ai/personalData'

/**
 * All four are plain strings that go into the prompt as they come, except the notes. None is
 * checked for being empty: an empty `namesHint` merely leaves blank lines.
 */
interface ClientEmailInputs {
  /** The agent's notes, with "jutro" and the like already followed by their dates. */
  resolvedText: string
  /** One line: the first names to use, or the order to keep the placeholder. */
  namesHint: string
  /**
   * Stands behind "TODAY IS:" in the caller's own wording; no date is computed or formatted here.
   */
  todayStr: string
  /**
   * Stands at both ends of the prompt. It may begin with line breaks: the closing `trim` removes
   * them at the start, while at the end they set the rule apart from the JSON line.
   */
  langRule: string
}

/** Asks for one e-mail in two styles, as JSON with the keys `formal` and `casual`. */
export function buildClientEmailPrompt({ resolvedText, namesHint, todayStr, langRule }: ClientEmailInputs): string {
  // The accuracy rules come before the others and say that they outrank style, so a new rule's
  // place decides its weight. The keys `formal` and `casual` stand both in the rule about styles
  // and in the JSON line and have to agree. The doubled backslashes there put a literal \n into
  // the prompt; single ones would break the sample strings across lines, which JSON does not
  // allow.
  return `${langRule}

You are an expert in business communication for an insurance agency. Draft an e-mail to a client from the agent's notes below.

TODAY IS: ${todayStr}

AGENT'S NOTES (dates already resolved): "${saidWords(resolvedText)}"

${namesHint}

⚠️ ACCURACY RULES — THESE OUTRANK STYLE. This is insurance content sent under the agent's name. A wrong benefit name or a dropped amount is a real and costly mistake; an awkward sentence is not.
1. Never rename, merge or reinterpret an insurance benefit. Call it exactly what the notes call it: death caused by an accident ("śmierć w wyniku wypadku") is not the separate benefit for lasting injury after an accident ("trwały uszczerbek na zdrowiu"). Where the notes give several similar amounts for different causes, each keeps its own description from the notes. Never collapse or swap them.
2. Keep every clause of a covered risk intact. If the notes say "A or B", both halves stand in the e-mail.
3. Keep concrete examples exactly as given, such as an injury and the specialist who treats it. Never compress them into a generic phrase.
4. An honest, plain admission by the agent, such as having estimated something themselves, stays just as honest. Do not upgrade it into a stronger, professional-sounding claim.
5. Who commits to the next step, and when, stays exactly as stated. The agent's promise to call must not become an invitation for the client to call.
6. Every amount, percentage, number of days and number of covered occurrences in the notes stands in the e-mail unchanged.
7. Read garbled dictation in the most literal, conservative way. If a number or a benefit cannot be understood, keep the agent's own wording rather than a plausible guess.

You may freely improve, at lower priority than the accuracy rules: grammar, leftover transcription errors, sentence flow, the order of points for readability, and the tone of greeting and closing.

OTHER RULES:
1. Write two styles: "formal" (professional, polite, with a formal salutation) and "casual" (warm, friendly, with an informal salutation).
2. Use dates written DD.MM.YYYY in the notes literally.
3. Use the detected names. If there are none, leave [Imię Klienta] as a placeholder.
4. Extract all facts, amounts and deadlines and arrange them logically. Drop none.
5. Use placeholders only for data that is really missing, such as [Nazwisko] or [Kwota].
6. Add no comments or explanations outside the e-mail content.
7. The first line of each e-mail is the subject line: the target language's word for "Subject", a colon and the subject. A blank line and the body follow, all in the target language.
8. The text must read as typed by the agent personally, with no detectable AI patterns. Vary the length of sentences. Use no stock AI or marketing clichés ("mam nadzieję, że ta wiadomość zastanie Pana w dobrym zdrowiu", "w dzisiejszych czasach", "kompleksowe rozwiązanie", "szyte na miarę", "I hope this e-mail finds you well", "peace of mind", "don't hesitate to reach out"). No perfectly symmetric lists or balanced parallel sentences. Do not overuse long dashes, semicolons or bullet-like phrasing. No hype and no exclamation marks unless they are warranted. Get straight to the point, like someone who knows this client.

FINAL CHECK: re-read the notes and verify that every amount, benefit name, example and commitment in your draft traces back to them. Fix whatever does not before you answer.

RETURN ONLY RAW JSON (no markdown, no backticks):
{"formal": "<subject line>\\n\\n<body>", "casual": "<subject line>\\n\\n<body>"}
${langRule}`.trim()
}
