import type { CannedAnswer } from '../../standIns'

const insights = [
  ['GORĄCY', 'Sam prosił o kontakt i nie ma ustalonego terminu.', 'Zadzwoń przed południem i zaproponuj dwa terminy.'],
  ['UTKNĄŁ', 'Od wysłania oferty nic się nie wydarzyło.', 'Zapytaj, czego w ofercie zabrakło do decyzji.'],
  ['ZNIKNĄŁ', 'Ostatnie próby kontaktu zostały bez odpowiedzi.', 'Wyślij krótki SMS z godziną następnego telefonu.'],
].map(([tag, why_today, action], place) => ({
  lead_name: `[[KLIENT_IMIE_${place + 1}]]`,
  tag,
  why_today,
  what_happened: 'Rozmowa skończyła się bez następnego kroku z datą.',
  action,
}))

export default [
  {
    phrase: 'WIEDZA EKSPERCKA KTÓRĄ STOSUJESZ',
    answer: {
      trainer_assessment:
        '[[KLIENT_IMIE]] pyta o szczegóły i nie lubi pośpiechu. Zacznij od tego, co zmieniło się od ostatniej rozmowy.',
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
