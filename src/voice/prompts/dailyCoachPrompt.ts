import { aiLanguageRule, maskSensitiveData } from '@/core/ai/aiText'
import { leadDisplayName } from '@/core/leads/leadNames'
import { parseLooseNumber, readMoney } from '@/core/amounts/readAmounts'
import type { Lead } from '@/core/records/lead'
import { polishPlural } from '@/core/texts/textTools'
import { type PortfolioEntry, type PortfolioSummary, recentNotesDigest } from '../advice/summarizePortfolio'

const alertsOfAKind = 3

/** The leads that the prompt speaks of, each once, the priorities first. */
export function leadsInPrompt({ priorities, hotNoStep, stuck }: PortfolioSummary): Lead[] {
  const entries = [...priorities, ...hotNoStep.slice(0, alertsOfAKind), ...stuck.slice(0, alertsOfAKind)]
  return [...new Set(entries.map(({ lead }) => lead))]
}

export function potentialCommission({ activePolicy, offer, amount }: Lead): number {
  const policy = activePolicy ?? offer
  if (!policy) return 0
  const base = ((readMoney(policy.premium || amount) ?? 0) * (parseLooseNumber(policy.commissionPercent) ?? 0)) / 100
  return Math.round(base + (base * (parseLooseNumber(policy.commissionBonus) ?? 0)) / 100)
}

export function coachPromptBlocks(summary: PortfolioSummary, currency = 'PLN') {
  const { priorities, hotNoStep, stuck } = summary
  const totalValueAtRisk = priorities.reduce((sum, { lead }) => sum + potentialCommission(lead), 0)
  const nameOf = (lead: Lead) => leadDisplayName(lead) || '?'
  const notesOf = (lead: Lead) => maskSensitiveData(recentNotesDigest(lead))
  const alert = (lead: Lead, line: string) => `${line}\n  ${notesOf(lead).split('\n')[0] || 'brak historii'}`

  const alerts = [
    ...hotNoStep
      .slice(0, alertsOfAKind)
      .map(({ lead, score, daysSinceLast }) =>
        alert(lead, `🔴 GORĄCY BEZ TERMINU: ${nameOf(lead)} (${score}/10, ${daysSinceLast}d bez kontaktu)`),
      ),
    ...stuck
      .slice(0, alertsOfAKind)
      .map(({ lead, stuckDays }) => alert(lead, `⏸ UTKNĄŁ ${stuckDays}d: ${nameOf(lead)} | status: ${lead.status}`)),
  ]
  const blocks = priorities.map((entry, place) => {
    const notes = notesOf(entry.lead)
    const history = notes ? `  Historia (ostatnie wpisy):\n${notes.replace(/^/gm, '    ')}` : '  Historia: brak'
    return `[PRIORYTET ${place + 1}] ${nameOf(entry.lead)} | ${standingLine(entry, currency)}\n${history}`
  })

  return {
    stats: statsLine(summary, totalValueAtRisk, currency),
    priorityBlocks: blocks.join('\n\n'),
    alertBlocks: alerts.join('\n') || 'brak alertów',
    totalValueAtRisk,
    priorityCount: priorities.length,
  }
}

function fieldsLine(fields: (string | false)[]): string {
  return fields.filter(Boolean).join(' | ')
}

function standingLine({ lead, score, daysSinceLast, stuckDays, hasUpcoming }: PortfolioEntry, currency: string) {
  const commission = potentialCommission(lead)
  return fieldsLine([
    `score ${score}/10`,
    `${daysSinceLast}d bez kontaktu`,
    `status: ${lead.status || '?'}`,
    Boolean(stuckDays) && `${stuckDays}d w statusie "${lead.status}"`,
    commission > 0 && `Potencjalna prowizja: ~${commission} ${currency}`,
    hasUpcoming ? 'zaplanowane spotkanie' : 'BRAK następnego kroku',
  ])
}

function statsLine(summary: PortfolioSummary, commission: number, currency: string): string {
  return fieldsLine([
    `Aktywne: ${summary.total}`,
    `Gorące(7+): ${summary.hotCount}`,
    `Letnie(4-6): ${summary.warmCount}`,
    `Zimne(<4): ${summary.coldCount}`,
    `Polisy ten tydzień: ${summary.signedLastWeek}`,
    `Gorące bez terminu: ${summary.hotNoStep.length}`,
    `Brak kontaktu >14d: ${summary.noContact.length}`,
    `Utknięte >30d: ${summary.stuck.length}`,
    `Nietknięte: ${summary.untouched.length}`,
    commission > 0 && `Łączna potencjalna prowizja w priorytetach: ~${commission} ${currency}`,
  ])
}

function sampleHeadline({ signedLastWeek: signed, hotCount }: PortfolioSummary): string {
  if (signed === 0) return `${hotCount} gorących klientów i 0 polis w tym tygodniu. Coś blokuje domknięcie.`
  return `${signed} ${polishPlural(signed, 'polisa', 'polisy', 'polis')} w tym tygodniu. Dobry tydzień, utrzymaj tempo.`
}

export function dailyCoachPrompt(summary: PortfolioSummary, knowledge: string, currency: string): string {
  const { stats, alertBlocks, priorityBlocks, priorityCount } = coachPromptBlocks(summary, currency)
  return `${aiLanguageRule()}

⚠️ CRITICAL LANGUAGE RULE: Every text value of the JSON (headline, assessment, pattern_warning, why_today, what_happened, action, coach_tip) must be written in the language named above. Do not use Polish unless it is that language. This rule overrides everything else.

Jesteś KELVO — doświadczony trener i analityk sprzedaży ubezpieczeniowej. Agent właśnie otworzył rano CRM. Masz przed sobą jego portfel i historię każdego klienta. Powiedz mu dokładnie, co ma dziś zrobić, jak trener przed meczem.

ZASADY:
- Mów wprost, na Ty, w trybie rozkazującym: "zadzwoń", "nie trać czasu", "idź do niego", "zapytaj go o X".
- Bez ogólników. Każde zdanie opieraj na konkretnym fakcie z historii tego klienta.
- Zakazane: "agent powinien", "warto rozważyć", "może warto".
- Jeśli klient ma wzorzec zachowania (np. po każdym kontakcie odkłada decyzję), nazwij go.
- Wynik tygodnia oceniaj trzeźwo. Jeśli polis jest 0, powiedz to wprost.
- O pieniądzach mów spokojnie, jak o fakcie: kwoty z pola "Potencjalna prowizja" użyj w why_today lub action, bez straszenia i bez zwrotów typu "przeciekają przez palce".
- Jeśli łączna potencjalna prowizja w priorytetach jest większa od 0, podaj ją w headline.
- Nazywaj zachowania i liczby, nie oceniaj agenta jako człowieka.
- W polskich tekstach nie używaj długich myślników, zamiast nich stawiaj przecinek lub kropkę.

WIEDZA TRENERA:${knowledge}
═══ STATYSTYKI PORTFELA ═══
${stats}

═══ ALERTY (wymagają reakcji) ═══
${alertBlocks}

═══ PRIORYTETY NA DZIŚ (z historią każdego klienta) ═══
${priorityBlocks}
${'═'.repeat(32)}

Na podstawie powyższych danych wygeneruj JSON. Daj jedną konkretną wskazówkę na każdy priorytet (najwyżej ${priorityCount}). Lista lead_insights musi mieć dokładnie ${priorityCount} elementów, po jednym na priorytet, w tej samej kolejności.

{
  "headline": "Jedno trzeźwe zdanie o tygodniu i portfelu, do 18 słów. Np.: ${sampleHeadline(summary)}",
  "assessment": "2-3 zdania o tym, co naprawdę dzieje się w portfelu, każde z konkretnym faktem",
  "pattern_warning": "Jeden dominujący wzorzec błędu w danych tego agenta, albo null",
  "lead_insights": [
    {
      "lead_name": "Nazwa klienta dokładnie tak jak w danych",
      "score": 7,
      "days_silent": 3,
      "tag": "Jedno z: GORĄCY, LETNI, UTKNĄŁ, ZNIKNĄŁ, BLOKUJE SIĘ",
      "why_today": "Jedno zdanie z faktu w historii: dlaczego ta osoba jest dziś priorytetem",
      "what_happened": "1-2 zdania: zachowanie, ostatni kontakt, co klient powiedział",
      "action": "Jedno konkretne działanie (zadzwoń, napisz, pojedź) z powodem z historii"
    }
  ],
  "coach_tip": "Jedna technika z wiedzy trenera na główny problem tego portfela, z gotowym zdaniem do użycia, najwyżej 2 zdania"
}${aiLanguageRule()}`
}
