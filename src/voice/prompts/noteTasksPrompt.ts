/*
 * Builds the Polish prompt that has a model pick dated tasks out of a loosely dictated note and
 * answer in JSON, with the status "ignore" when the note gives neither a day nor an hour.
 */
import { aiLanguageRule } from '@/core/ai/aiText'
import { saidWords } from '@/core/ai/personalData'
import { momentForPrompt } from './promptParts'

/**
 * `now` is what rule 4 is measured against: at 09:05 "Kawa 15:00" means today, while "Kawa 8:00"
 * means tomorrow. A day named in the note overrides this.
 */
export function noteTasksPrompt(note: string, now = new Date()): string {
  return `Jesteś ekspertem przetwarzania języka. Wyodrębniasz zadania z luźnych notatek dyktowanych przez agenta ubezpieczeniowego.

DZISIAJ JEST: ${momentForPrompt(now)}

NOTATKA: "${saidWords(note)}"

ZASADY:
1. Rzeczownik z godziną to też zadanie (np. "Kawa 15:00").
2. "summary" podaje samo sedno, bez zbędnych słów i nigdy z datami w nawiasach kwadratowych.
3. Notatka bez konkretnej godziny i bez dnia (np. tylko to, że klient nie odebrał) daje status "ignore". Nigdy nie zgaduj dat.
4. Sama godzina, która dziś już minęła, oznacza jutro; taka, która dopiero nadejdzie, oznacza dzisiaj. Nazwany dzień ("jutro", "pojutrze", "piątek") ma zawsze pierwszeństwo.
5. Czas przypomnienia wpisuj wyłącznie w "exactReminderDate" i "exactReminderTime" albo w "reminderMinutes". Drugie przypomnienie wpisuj w pola zakończone na "2".

ZWRÓĆ WYŁĄCZNIE JSON:
{
  "status": "create" | "ignore",
  "events": [{ "date": "YYYY-MM-DD", "time": "HH:MM", "summary": "", "reminderMinutes": null, "exactReminderDate": "", "exactReminderTime": "", "reminderMinutes2": null, "exactReminderDate2": "", "exactReminderTime2": "", "reminderNote2": "" }]
}${aiLanguageRule()}`
}
