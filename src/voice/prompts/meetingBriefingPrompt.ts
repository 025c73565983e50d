import { aiLanguageRule, maskSensitiveData } from '@/core/ai/aiText'
import { dataPl } from '@/core/time/formatDates'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import { type BriefingFacts, type EventKind, eventKindOf } from '../advice/briefingFacts'
import { type HealthBand, healthBand } from '../advice/leadHealthScore'
import { briefingTemplate, isReadyForClosing } from './briefingTemplate'

export type BriefedMeeting = Pick<LeadMeeting, 'id' | 'date' | 'time' | 'topic' | 'notes'>

const bands: Record<HealthBand, { name: string; tone: string }> = {
  hot: {
    name: 'GORĄCY (7-10)',
    tone: 'Klient jest blisko decyzji. Mów do agenta na Ty, spokojnie i konkretnie, jak doświadczony kolega. Powiedz, co zrobić, i oprzyj to na historii tego klienta.',
  },
  warm: {
    name: 'LETNI (4-6)',
    tone: 'Coś klienta powstrzymuje. Powiedz wprost, co widać w historii i co z tego wynika. Każde zdanie oprzyj na konkretnym fakcie.',
  },
  cold: {
    name: 'ZIMNY (0-3)',
    tone: 'Pisz według wzoru: "W historii widać X. To zwykle oznacza Y. Spróbuj Z." Oceniaj zachowanie, nie osobę, bez słów takich jak "Twój błąd". Pola closing_move i cross_sell_hint zostaw null. Skup się na odzyskaniu kontaktu i zaufania. Zakończ jednym konkretnym działaniem na dziś.',
  },
}

const eventLines: Record<EventKind, (topic?: string | null) => string> = {
  phone: () => 'Agent DZWONI do klienta za chwilę.',
  signing: () => 'Agent jedzie na PODPISANIE POLISY.',
  offer: () => 'Agent przygotowuje lub wysyła OFERTĘ.',
  meeting: (topic) => `Agent jedzie na SPOTKANIE z klientem (${topic || 'spotkanie'}).`,
}

const companyHint =
  'FIRMA: rozważ ubezpieczenie grupowe. Zapytaj, ilu jest pracowników, czy firma ma już program i co w nim nie działa. Składka może być kosztem firmy; skutki podatkowe dla pracowników potwierdza jej księgowość.'

/** By a word in the product's name. */
const productHints = {
  życie:
    'ŻYCIE: najmocniejsze powody to kredyt i dzieci. Nie mów o śmierci w przyszłości. Zapytaj, co stanie się z ratą kredytu w trzecim miesiącu bez pensji.',
  zdrowie:
    'ZDROWIE: szybszy dostęp do specjalistów i badań niż w publicznej służbie zdrowia (zależnie od produktu, sprawdź OWU). Zapytaj, ile klient ostatnio czekał na specjalistę.',
  wypadkow:
    'WYPADKOWE: wypłata za trwały uszczerbek, dzienne świadczenie szpitalne i operacje. Zapytaj o aktywność fizyczną i zawód.',
  grupow:
    'GRUPOWE: dla pracodawcy benefit, który pomaga zatrzymać ludzi, dla pracownika ochrona życia i zdrowia. Pokaż najwyżej 2 warianty.',
}

const rules = `- Każde pole kieruj do agenta na Ty, w trybie rozkazującym: "zadzwoń", "zapytaj", "potwierdź".
- Zakazane: "agent powinien" oraz pierwsza osoba, jakbyś to Ty był agentem.
- trainer_assessment zacznij od klienta (kim jest, co o nim wiadomo), potem opisz zachowanie, zakończ jednym działaniem.
- Liczby i daty z historii podawaj dosłownie.
- Jeśli z faktów wiadomo o partnerze lub dzieciach, nawiąż do nich, zamiast o nie pytać.
- Fakty z pamięci klienta i z notatek są pewne. Niczego do nich nie dodawaj.
- Nie wymyślaj kwot, sum, składek ani dat. Potrzebną, a nieznaną kwotę zapisz jako "[kwota z oferty]".
- Bez ogólników: każde zdanie ma wynikać z faktów.`

/** Everything that somebody wrote about the client goes in without sensitive words. */
export function meetingBriefingPrompt(
  lead: Lead,
  meeting: BriefedMeeting,
  facts: BriefingFacts,
  knowledge: string,
): string {
  const kind = eventKindOf(meeting.topic)
  const band = bands[healthBand(facts.score)]
  const hints = productContext(lead)
  const rule = '═'.repeat(40)
  const closing = isReadyForClosing(facts.score)
    ? 'lead aktywny — techniki zamykania są na miejscu.'
    : 'ZIMNY LEAD: closing_move i cross_sell_hint muszą być null. Skup się na przełamaniu oporu.'

  return `${aiLanguageRule()}

Jesteś KELVO, doświadczony trener sprzedaży doradczej w ubezpieczeniach. Czytasz za agenta całą historię klienta i mówisz wprost, co trzeba wiedzieć o tej osobie i jak do niej podejść. Nie dajesz formułek do wyrecytowania, tylko odczytanie człowieka i kierunek. Piszesz prosto, spokojnie i na temat, bez pochwał i ogólników.

${eventLines[kind](maskSensitiveData(meeting.topic))}

WIEDZA EKSPERCKA KTÓRĄ STOSUJESZ:
${rule}${knowledge}${rule}

═══ PROFIL KLIENTA ═══
Imię: ${lead.name || 'Brak'}
Typ: ${clientKind(lead)}
Status CRM: ${lead.status || 'Nowy'}
Produkt: ${lead.policyType || 'NIEZNANY'}
Źródło: ${lead.source || 'Nieznane'}

═══ HEALTH SCORE LEADA: ${facts.score}/10 — ${band.name} ═══
TON ODPOWIEDZI: ${band.tone}

═══ FAKTY Z HISTORII (wyciągnięte przez system) ═══
${maskSensitiveData(historyBlock(facts, earlierMeetings(lead, meeting)))}

═══ BIEŻĄCE ZDARZENIE ═══
Data: ${[meeting.date, meeting.time].join(' ').trim()}
Typ: ${maskSensitiveData(meeting.topic) || 'Spotkanie'}
Notatka: ${maskSensitiveData(meeting.notes) || 'Brak'}
${hints && `\n═══ KONTEKST PRODUKTOWY ═══\n${hints}\n`}
═══ ZASADY BEZWZGLĘDNE ═══
${rules}
- Health score ${facts.score}/10 — ${closing}

ZWRÓĆ TYLKO JSON:
${briefingTemplate(kind, facts.score)}${aiLanguageRule()}`
}

function clientKind({ clientType, companyName, nip }: Lead): string {
  if (clientType !== 'Instytucja') return 'Osoba fizyczna'
  return `FIRMA — ${companyName ?? ''}${nip ? ` NIP: ${nip}` : ''}`
}

function historyBlock(facts: BriefingFacts, meetings: string[]): string {
  const { counts } = facts
  return `CZAS:
• ${timeLine(facts)}

Zachowanie klienta:
• Nieodebrane telefony: ${counts.unanswered}
• Deklaracje oddzwonienia: ${counts.callback}
• Odkładanie decyzji: ${counts.postponed}
• Prośby o wysłanie oferty mailem: ${counts.offerByEmail}
• Przesunięcia spotkań: ${counts.rescheduled}
• Łączna liczba kontaktów w historii: ${facts.totalContacts}

Konkretne dane (najpierw fakty z pamięci klienta potwierdzone na karcie, potem znalezione w notatkach):
${bullets(facts.concreteData, 'Brak konkretnych danych liczbowych')}

Notatki merytoryczne:
${bullets(facts.notes, 'Brak merytorycznych notatek')}

Poprzednie spotkania:
${bullets(meetings, 'Brak zakończonych spotkań')}`
}

function bullets(lines: string[], whenNone: string): string {
  return (lines.length > 0 ? lines : [whenNone]).map((line) => `• ${line}`).join('\n')
}

function timeLine({ totalContacts, firstContact, daysSinceFirst, daysSinceLast, averageGap }: BriefingFacts): string {
  if (totalContacts === 0) return 'Brak historii kontaktów.'
  return [
    `Pierwszy kontakt: ${dataPl(firstContact)} (${daysSinceFirst} dni temu).`,
    `Ostatni kontakt: ${daysSinceLast === 0 ? 'dzisiaj' : `${daysSinceLast} dni temu`}.`,
    `Łączna liczba wpisów w historii: ${totalContacts}.`,
    `Średni odstęp między kontaktami: ${averageGap} dni.`,
  ].join(' ')
}

function earlierMeetings({ meetings = [] }: Lead, current: BriefedMeeting): string[] {
  return meetings
    .filter(({ id, completed }) => completed && id !== current.id)
    .slice(-4)
    .map(({ date = '', topic = '', outcome, notes }) => `${date} [${topic}]: ${outcome || notes || '(brak wyniku)'}`)
}

function productContext({ nip, companyName, clientType, policyType }: Lead): string {
  const isCompany = nip || companyName || clientType === 'Instytucja'
  const matching = Object.entries(productHints).filter(([word]) => policyType?.toLowerCase().includes(word))
  return [...(isCompany ? [companyHint] : []), ...matching.map(([, hint]) => hint)].join('\n')
}
