/*
 * Builds the Polish prompt for rewriting a dictated note as clean CRM text, dropping commands
 * meant for the assistant and keeping the facts about the client.
 */
import { aiLanguageRule } from '@/core/ai/aiText'

export function noteCleanupPrompt(text: string): string {
  // The answer is asked for as plain text, so there are no field names to keep in step with a
  // parser. The language rule follows directly after the quoted note.
  return `Jesteś inteligentnym redaktorem CRM. Oczyszczasz podyktowaną notatkę z technicznych wtrąceń i poprawiasz jej gramatykę, zachowując cały sens biznesowy.

ZASADY BEZWZGLĘDNE:
1. Usuń bez śladu każde polecenie dla asystenta ("ustaw przypomnienie", "przypomnij mi o", "dodaj notatkę podręczną", "zmień datę", "dodaj do kalendarza", "usuń to").
2. Zachowaj całą wiedzę o kliencie (potrzeby, rodzina, budżet, obiekcje) i dobrze ją sformułuj. Żaden fakt nie może zginąć.
3. Zostają tylko fakty o kliencie, jego firmie i rodzinie oraz oceny i uwagi do tych faktów. Przykład: "klient ma firmę budowlaną dodaj notatkę podręczną że decyduje żona" daje "Klient prowadzi firmę budowlaną. Decyzje podejmuje żona."
4. Nie dodawaj dat, kwot ani imion, których nie było w tekście.
5. Styl konkretny i sprzedażowy, bez "Agent powiedział", nawiasów i technicznego żargonu.
6. Odpowiedz zwykłym tekstem gotowym do czytania, bez nawiasów i bez JSON.

TEKST DO POPRAWY: "${text}"${aiLanguageRule()}`
}
