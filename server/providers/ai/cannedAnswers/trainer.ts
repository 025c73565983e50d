import type { CannedAnswer } from '../../standIns'

const insights = [
  ['GORĄCY', 'Sam prosił o kontakt i nie ma ustalonego terminu.', 'Zadzwoń przed południem i zaproponuj dwa terminy.'],
  ['UTKNĄŁ', 'Od wysłania oferty nic się nie wydarzyło.', 'Zapytaj, czego w ofercie zabrakło do decyzji.'],
  ['ZNIKNĄŁ', 'Ostatnie próby kontaktu zostały bez odpowiedzi.', 'Wyślij krótki SMS z godziną następnego telefonu.'],
].map(([tag, why_today, action], place) => ({
  lead_name: `[[OSOBA_${place + 1}]]`,
  tag,
  why_today,
  what_happened: 'Rozmowa skończyła się bez następnego kroku z datą.',
  action,
}))

const talkSummary = `## 📋 O czym była rozmowa
Klient pytał o ochronę rodziny i prosił o następny kontakt.

## 👤 Co wiemy o kliencie
- Spłaca kredyt na mieszkanie

## 🎯 Potrzeby i obawy
- Chce wrócić do rozmowy: «Klient prosi o telefon jutro o dziesiątej»

## 🌡️ Nastawienie klienta
**Na koniec:** CIEPŁY

## ⚠️ Obiekcje klienta
Brak

## 🧭 Nieomówione obszary ochrony
- Dochód: kredyt zależy od jednej pensji.

## 📌 Ustalenia i następny krok
- Agent dzwoni jutro o 10:00.

=== TRENING ===

## 📊 Twoje liczby
Liczby są dostępne w trybie Spotkanie online.

## 🛠️ Do sprostowania u klienta
Brak.

## ✅ Co zadziałało
- Ustaliłeś dzień i godzinę następnego telefonu.

## 🔧 Do poprawy
**Co się stało:** Nie padło pytanie o dochód.
**Dlaczego to ważne:** Bez niego oferta jest zgadywaniem.
**Następnym razem:** „Z czego zapłaciliby Państwo ratę bez jednej pensji?”

## ❓ Pytania, które warto było zadać
- Na ile miesięcy wystarczyłyby oszczędności?

## 🎯 Jedna rzecz na następne spotkanie
Zacznij od pytania o dochód.`

export default [
  { phrase: 'Wysłuchałeś całej rozmowy agenta z klientem', answer: talkSummary },
  { phrase: 'Zrób ZWIĘZŁE NOTATKI ROBOCZE', answer: '- klient prosi o telefon jutro o 10:00' },
  {
    phrase: 'podsłuchuje na żywo rozmowę agenta',
    answer: 'RÓB: zapytaj, na ile miesięcy wystarczą oszczędności',
  },
  {
    phrase: 'trenerem prezentacji sprzedażowych B2B',
    answer: 'PRZECZYTAJ: Pokażę Panu jeden dzień pracy agenta.\nUWAGA: otwórz poranny przegląd',
  },
  {
    phrase: 'WIEDZA EKSPERCKA KTÓRĄ STOSUJESZ',
    answer: {
      trainer_assessment:
        '[[OSOBA_1]] pyta o szczegóły i nie lubi pośpiechu. Zacznij od tego, co zmieniło się od ostatniej rozmowy.',
      pattern_alert: 'Po każdej rozmowie o składce prosi o czas do namysłu.',
      call_goal: 'Umów spotkanie w tym tygodniu.',
      key_question: 'Zapytaj, kto jeszcze bierze udział w decyzji.',
      meeting_goal: 'Ustal, jaka miesięczna kwota nie będzie ciężarem.',
      talking_points: ['Rata kredytu w trzecim miesiącu bez pensji', 'Co obejmuje ubezpieczenie z pracy'],
      closing_move: 'Podsumuj potrzeby słowami klienta i zapytaj, czy przechodzicie do wniosku.',
      signing_checklist: ['Wniosek i OWU', 'Dane uposażonych'],
      last_minute_risk: 'Pytanie o wyłączenia tuż przed podpisem.',
      offer_focus: 'Ochrona spłaty kredytu, w dwóch wariantach.',
      follow_up_plan: 'Zadzwoń następnego dnia po wysłaniu, o umówionej godzinie.',
      approach_hint: 'Mów krótko, pokaż liczby i zostaw czas na pytania.',
      red_flag: 'Nie podawaj składki przed rozmową o potrzebach.',
    },
  },
  {
    phrase: 'PRIORYTETY NA DZIŚ',
    answer: {
      headline: 'Rozmów jest dużo, terminów mało. Dziś zamień trzy z nich w spotkania.',
      assessment: 'Najcieplejsi klienci nie mają następnego kroku. Kilka ofert czeka na omówienie.',
      pattern_warning: 'Wysyłasz ofertę, zanim ustalisz dzień jej omówienia.',
      lead_insights: insights,
      coach_tip: 'Kończ rozmowę datą: „Wyślę dziś. Czy w środę o 17 przejdziemy przez to razem?”',
    },
  },
] satisfies CannedAnswer[]
