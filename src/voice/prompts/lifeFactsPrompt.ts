import { maskSensitiveData } from '@/core/ai/aiText'

const longestNote = 12_000
const mostKnownFacts = 40

const rules = `1. Tylko to, co napisano wprost o kliencie lub jego rodzinie. Niczego nie zgaduj.
2. Dozwolone typy: child (dziecko), spouse (małżonek lub partner), wedding (ślub), house (dom), flat (mieszkanie), mortgage (kredyt hipoteczny), car (samochód), farm (gospodarstwo rolne), company (własna firma), employees (zatrudnia pracowników), no_group (brak ubezpieczenia grupowego w pracy), purchase_plan (planowany zakup), build (budowa lub remont), trip (planowany wyjazd), savings (oszczędności lub inwestycje), hobby (hobby lub sport).
2a. no_group tylko wtedy, gdy notatka mówi wprost, że klient lub członek rodziny nie ma ubezpieczenia grupowego w pracy. "relation" wskazuje członka rodziny, a dla samego klienta zostaje puste. Przykład "label": "Żona, brak grupówki (Urząd Miasta)". Dla małżonka lub dziecka zwróć dwa fakty: spouse albo child i osobno no_group. Sama praca na etacie to nie no_group.
2b. Miejsce spotkania (spotkanie w domu klienta) nie znaczy, że klient ma dom: house i flat tylko wtedy, gdy mowa o posiadaniu, zakupie lub budowie.
3. ZAKAZANE, nigdy nie zwracaj: zdrowie, choroby, ciąża, religia, orientacja, poglądy polityczne.
4. Dziecku podaj "name" oraz "age" lub "birthYear", jeśli są w notatce. Dziecku i małżonkowi podaj też "relation" (jedno słowo z notatki, np. "córka", "syn", "żona", "mąż", "partner").
5. "when" w formacie RRRR-MM, licząc od dzisiaj: "za miesiąc" i "w przyszłym miesiącu" to następny miesiąc; "za dwa/trzy miesiące" to dwa lub trzy miesiące później; "za kilka tygodni" to następny miesiąc; "w tym miesiącu" to bieżący; konkretna data to jej miesiąc; "za rok" to ten sam miesiąc za rok; "za dwa lata" to 24 miesiące; "za pół roku" to 6 miesięcy; "na wiosnę" to kwiecień; "latem" to lipiec; miesiąc bez roku to najbliższy taki miesiąc, nigdy miniony. Planowany kredyt to mortgage z "when" (miesiąc złożenia wniosku), planowany zakup domu lub mieszkania to purchase_plan (np. "Zakup domu") z "when", ślub z datą to wedding z "when". Gdy miesiąca nie da się ustalić, zostaw "when" puste.
6. "label" jest krótki (do 50 znaków) i w języku notatki.
7. Fakt już znany zwróć tylko wtedy, gdy notatka go uzupełnia lub zmienia. Bez powtórzeń.
8. "quote" to fragment notatki, z którego wynika fakt, przepisany słowo w słowo. Fakt bez takiego fragmentu zostanie odrzucony.
9. Gdy nie ma faktów, zwróć pustą listę.`

const template = {
  facts: [
    { type: 'child', quote: '', label: '', name: '', relation: '', age: null, birthYear: null, when: '', count: null },
  ],
}

export function lifeFactsPrompt(note: string, knownLabels: readonly unknown[], today: string): string {
  const known = knownLabels.filter((label) => typeof label === 'string').slice(0, mostKnownFacts)
  return `Wyodrębnij z notatki agenta ubezpieczeniowego fakty z życia klienta, które pomagają dobrać ubezpieczenie.

DZISIAJ: ${today}

ZASADY BEZWZGLĘDNE:
${rules}

JUŻ ZNANE: ${JSON.stringify(known)}

NOTATKA:
"""
${maskSensitiveData(note).slice(0, longestNote)}
"""

ZWRÓĆ WYŁĄCZNIE JSON:
${JSON.stringify(template)}`
}
