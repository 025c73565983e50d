/*
 * Builds the Polish prompt that asks a model to turn an agent's note about one client into JSON
 * with calendar events, profile updates, a status and a CRM note. The constants at the top hold
 * rules that don't vary between calls, and noteAnalysisPrompt adds what does: the current moment,
 * a two-week table of days, the note itself and the client's open meetings. One `now` feeds both
 * the moment and the table, so the two agree on what today is. Nothing is sent or parsed here; the
 * caller gets a single string.
 */
import { aiLanguageRule, maskSensitiveData } from '@/core/ai/aiText'
import { saidWords } from '@/core/ai/personalData'
import { consecutiveDays, mondayOfWeek } from '@/core/time/days'
import { weekdayNamesPl, weekdaysFromMonday } from '@/core/time/formatDates'
import { openMeetings } from '@/core/leads/leadMeetings'
import type { LeadFields } from '@/core/records/lead'
import { localDateKey } from '@/core/time/today'
import { languageOverride, momentForPrompt } from './promptParts'

/**
 * Printed above and below each heading, so that the sections stay apart once they are joined into
 * one string.
 */
const rule = '='.repeat(40)

const intent = `- "create": zawsze, gdy agent sugeruje kontakt albo podaje datę, dzień tygodnia lub czas względny zadania.
- "update": gdy zmienia istniejący wpis.
- "none": tylko wtedy, gdy niczego nie planuje.`

/**
 * These rules lean on other sections: the tables come from weekTables, and the ids for an update
 * come from the open entries printed under the note. An offer promised "przed piątkiem" without an
 * hour becomes a "Wysłanie oferty/Email" task on Thursday at 10:00.
 */
const calendarRules = `- Czas względny ("za dwie godziny", "za trzy dni", "jutro", "za tydzień", "za dwa tygodnie", "za miesiąc", "za pół roku") dodaj do bieżącej daty i godziny.
- Dzień z nazwą miesiąca spoza tabel: bieżący rok, a jeśli ten dzień już minął, następny.
- Dzień bez godziny: "10:00".
- Każdy zasugerowany ponowny kontakt MUSI stać się zadaniem.
- Do "events" trafiają WYŁĄCZNIE zadania przyszłe, nigdy to, co właśnie się wydarzyło. Jeden przyszły termin to jedno zdarzenie; nigdy kilka zdarzeń dla jednej czynności.
- Zamiar zadzwonienia, żeby umówić spotkanie, to "Telefon", a nie "Spotkanie".
- Telefon i osobne spotkanie o innej godzinie to DWA zdarzenia. Nigdy ich nie łącz.
- "topic" to dokładnie jedno z: "Spotkanie", "Telefon", "Wysłanie oferty/Email", "Zadanie".
- Termin wysłania dokumentu lub oferty ZAWSZE daje zadanie "Wysłanie oferty/Email". Przy "przed" lub "do" z dniem tygodnia ustaw je dzień wcześniej. Gdy termin zależy od innego zdarzenia z tej notatki, ustaw je przed tym zdarzeniem (dzisiaj, jeśli ono wypada dzisiaj lub jutro rano).
- "update": wybierz najlepiej pasujący wpis z listy, zmień jego datę i godzinę, a jego id wpisz w "targetMeetingId". Nie twórz wtedy nowego.
- DUPLIKATY: jeśli na liście jest już wpis tego samego typu, ZAWSZE zwróć "update" z jego id, nawet gdy agent nie mówi o przełożeniu (system go zapyta). W przeciwnym razie "create".
- Typy: "Spotkanie online", "Spotkanie osobiste", "Telefon", "Email/Oferta". Czas trwania ("endTime"): spotkanie 60 minut, telefon 10 minut, e-mail 5 minut.
- Przypomnienie wpisz w "reminderMinutes", drugie w "reminderMinutes2" z treścią w "reminderNote2". Przypomnienie NIGDY nie jest osobnym zdarzeniem.`

/**
 * Keeps two kinds of money apart. A note with a budget of 200 zł and cover of half a million
 * should give "amount" as "200", with the half million in "extraInfo" or left in the note.
 */
const profileRules = `Wypełnij tylko to, co pada w notatce: "amount" (same cyfry), "policyType", "job", "address", "extraInfo".
"amount" to oczekiwana składka lub budżet (od kilkudziesięciu do kilku tysięcy złotych). Bardzo duże kwoty (pół miliona, milion, suma ubezpieczenia, odszkodowanie, wypłata) to suma ubezpieczenia: wpisz je w "extraInfo" albo zostaw w notatce, NIGDY w "amount".`

/**
 * The allowed values stand here and again in `format`, so a change to the list has to be made in
 * both. A meeting held yesterday plus another one planned for Friday gives "Spotkanie odbyte",
 * because the past meeting takes precedence.
 */
const statusRules = `Dozwolone wyłącznie: "W obsłudze", "Kontakt", "Umówiony", "Spotkanie odbyte" albo "none". Statusy negatywne i "Polisa sprzedana" są ZAKAZANE.
- Agent dopiero planuje zadzwonić, żeby umówić spotkanie: "none".
- Spotkanie już się odbyło (czas przeszły): "Spotkanie odbyte". Ma pierwszeństwo przed "Umówiony", także gdy notatka planuje następny krok.
- Podano dzień przyszłego spotkania (także wstępny), a żadne się jeszcze nie odbyło: "Umówiony". Sam termin telefonu tego nie daje.`

const redacted = 'Zredaguj w "crmNote" profesjonalną notatkę biznesową: same fakty, bez poleceń dotyczących kalendarza.'
const verbatim = 'Zostaw "crmNote" puste: tekst agenta zostaje słowo w słowo.'

/**
 * A pattern for the model to read, not valid JSON: alternatives are written with `|`. Its field
 * names are the ones the rules above refer to, so renaming one here means renaming it there.
 */
const format = `Zwróć wyłącznie JSON:
{
  "intent": "create" | "update" | "none",
  "leadStatus": "W obsłudze" | "Kontakt" | "Umówiony" | "Spotkanie odbyte" | "none",
  "shouldCreateNote": true,
  "crmNote": "",
  "profileUpdates": { "amount": "", "policyType": "", "job": "", "address": "", "extraInfo": "" },
  "events": [{ "action": "create" | "update", "targetMeetingId": "", "date": "YYYY-MM-DD", "time": "HH:MM", "endTime": "HH:MM", "topic": "", "summary": "", "reminderMinutes": 15, "reminderMinutes2": 0, "reminderNote2": "" }],
  "missingMeetings": []
}
"missingMeetings" to lista id otwartych wpisów, które agent pominął w notatce.`

/**
 * `redact` decides who words the note: true asks the model for a rewritten "crmNote", false asks
 * for an empty one because the agent's text is kept as it is. `now` is a parameter so that a test
 * can fix the day.
 */
export function noteAnalysisPrompt(note: string, lead: LeadFields, redact: boolean, now = new Date()): string {
  // Five fields are picked by name, so whatever else is stored on a meeting, such as its user,
  // stays out of the prompt. The id has to be among them, since "targetMeetingId" and
  // "missingMeetings" refer to entries by it. Notes are free text and go through masking first.
  const meetings = openMeetings(lead).map(({ id, date, time, topic, notes }) => ({
    id,
    date,
    time,
    topic,
    notes: maskSensitiveData(notes),
  }))
  // Pairs of heading and body, printed in this order. The day, the tables, the note and the open
  // entries come before the steps that refer to them.
  const sections = [
    ['DZISIAJ', momentForPrompt(now)],
    ['KALENDARZ', weekTables(now)],
    ['NOTATKA AGENTA', `"${saidWords(note)}"\n\nOTWARTE WPISY KLIENTA: ${JSON.stringify(meetings)}`],
    ['KROK 1: ANALIZA', 'Ustal, czego dotyczy rozmowa, czy pojawia się coś nowego i czy coś jest zmieniane.'],
    ['KROK 2: INTENCJA', intent],
    ['KROK 3: ZASADY KALENDARZA', calendarRules],
    ['KROK 4: PROFIL KLIENTA', profileRules],
    ['KROK 5: STATUS KLIENTA', statusRules],
    [
      'KROK 6: NOTATKA CRM',
      `${redact ? redacted : verbatim}
Zwrot taki jak "nie twórz notatki" albo "nie zapisuj tego" ustawia "shouldCreateNote" na false.${aiLanguageRule()}`,
    ],
    ['FORMAT ODPOWIEDZI', format],
  ]
  // The language rule opens the prompt, and the English sentence after it limits that rule to
  // "crmNote". Without the limit, fixed values such as "Telefon" or "Umówiony" might come back
  // translated and no longer match the allowed lists.
  return [
    languageOverride(),
    'Only "crmNote" is written in that language. Every other field keeps the exact formats and values of the instructions and is not translated. Dates are always YYYY-MM-DD.',
    'Jesteś inteligentnym asystentem CRM agenta ubezpieczeniowego.',
    ...sections.map(([heading, body]) => `${rule}\n${heading}\n${rule}\n${body}`),
  ].join('\n\n')
}

/** Models miscount weekdays, so they get two weeks to look them up in. */
function weekTables(now: Date): string {
  const lines = consecutiveDays(mondayOfWeek(localDateKey(now)), 14).map(
    (day, n) => `${weekdayNamesPl[weekdaysFromMonday[n % 7]].toLowerCase()}: ${day}`,
  )
  return [
    'TEN TYDZIEŃ:',
    ...lines.slice(0, 7),
    'PRZYSZŁY TYDZIEŃ:',
    ...lines.slice(7),
    'Nazwy dni z tych dwóch tygodni odczytuj z tabel. Daty spoza nich licz od dzisiaj.',
  ].join('\n')
}
