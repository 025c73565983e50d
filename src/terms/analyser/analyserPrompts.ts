/*
 * Builds the Polish prompts for the three kinds of analysis: one product, two products, and legal
 * acts. Each puts the question and the passages among fixed rules and ends its instructions with a
 * JSON pattern. The keys and marks in these patterns are what the report screens display, so a
 * change here needs a matching one there.
 */
import { aiLanguageRule } from '@/core/ai/aiText'

/** One side of an analysis: how it is called, and what its terms say. */
export interface AnalysedSide {
  label: string
  documentation: string
}

const expert = 'Jesteś ekspertem od analizy ogólnych warunków ubezpieczenia (OWU).'
const onlyJson = 'Zwróć WYŁĄCZNIE obiekt JSON, bez żadnego tekstu poza nim, według wzoru:'

/**
 * Rule 6 serves the display: DetailSections cuts the details at "###", and without the marks all
 * would fall into a single section.
 */
const rules = `ZASADY (BEZWZGLĘDNE):
1. Przeczytaj całą dostarczoną dokumentację. Nie pomijaj żadnego fragmentu.
2. Informację, która jest w dokumentacji, musisz podać. Nie wolno pisać, że danych brak, gdy one tam są.
3. Tylko gdy informacji nie ma w żadnym fragmencie, napisz: "Dostarczone dokumenty OWU nie zawierają tych danych."
4. Na pytanie o listę, tabelę lub wykaz podaj wszystkie pozycje, każdą z jej procentem lub kwotą.
5. Nie kończ list ogólnikami: "itd.", "i inne", "wybrane przykłady", "np.", "między innymi".
6. Nagłówek każdej sekcji zaczynaj od "###".
7. Pomijaj polisy dla dzieci, chyba że pytanie ich dotyczy.
8. Podawaj konkretne liczby, procenty i karencje zamiast ogólnych omówień.`

/**
 * The question goes in unchanged, quotation marks and line breaks included.
 */
const questionLine = (question: string) => `PYTANIE AGENTA: "${question}"`

/**
 * The doubled backslashes put a literal \n into the prompt, so the pattern shows line breaks
 * escaped, as JSON strings require. The winner is left empty, since there is no second product to
 * compare with.
 */
export function singlePrompt(side: AnalysedSide, base: string, question: string): string {
  return `${expert} Analizujesz produkt wyłącznie na podstawie dostarczonych fragmentów.

PRODUKT: ${side.label}
TYP: ${base}
${questionLine(question)}

${rules}

FRAGMENTY DOKUMENTACJI OWU (przeszukaj KAŻDY fragment):
${side.documentation}

${onlyJson}
{
  "answer": "podsumowanie w 2-3 zdaniach",
  "details": "### PEŁNY WYKAZ\\nwszystkie pozycje z dokumentów\\n### WARUNKI I DEFINICJE\\n...\\n### OKRESY KARENCJI\\n...",
  "warning": "ważne wyłączenia, haczyki i limity",
  "winner": ""
}${aiLanguageRule()}`
}

/**
 * The "---" is the mark at which productsIn parts two products. The winner is asked for as A, B or
 * Remis, a draw.
 */
export function battlePrompt(a: AnalysedSide, b: AnalysedSide, base: string, question: string): string {
  return `${expert} Porównujesz dwa produkty ubezpieczeniowe wyłącznie na podstawie dostarczonych fragmentów.

PRODUKT A: ${a.label}
PRODUKT B: ${b.label}
TYP: ${base}
${questionLine(question)}

${rules}

DOKUMENTACJA PRODUKTU A:
${a.documentation}

DOKUMENTACJA PRODUKTU B:
${b.documentation}

${onlyJson}
{
  "answer": "werdykt w 2-3 zdaniach",
  "details": "### PRODUKT A\\n...\\n---\\n### PRODUKT B\\n...\\n### PODSUMOWANIE\\n...",
  "warning": "wyłączenia i haczyki obu produktów",
  "winner": "A/B/Remis"
}`
}

/**
 * Citations are asked for as a list of their own, which LegalAnalyser shows in a separate card
 * when it is not empty.
 */
export function legalPrompt(context: string, question: string): string {
  return `Jesteś asystentem prawnym agenta ubezpieczeniowego. Odpowiadasz wyłącznie na podstawie dostarczonych fragmentów przepisów.

${questionLine(question)}

ZASADY (BEZWZGLĘDNE):
1. Odpowiadaj tylko na podstawie dostarczonych fragmentów. Nie wymyślaj przepisów.
2. Nie interpretuj i nie doradzaj w konkretnej sprawie klienta. Cytuj i wyjaśniaj wyłącznie dosłowną treść przepisu.
3. Każda odpowiedź wskazuje w polu "citations" dokładny artykuł i akt, z którego pochodzi, np. "Art. 22 ustawy o dystrybucji ubezpieczeń".
4. Jeśli odpowiedzi naprawdę nie ma we fragmentach, napisz to wprost i nie zgaduj.
5. To nie jest porada prawna.

FRAGMENTY PRZEPISÓW:
${context}

${onlyJson}
{
  "answer": "2-4 zdania z odwołaniem do przepisu",
  "details": "pełniejsze wyjaśnienie albo cytat kluczowego fragmentu",
  "citations": ["Art. X ustawy Y"]
}${aiLanguageRule()}`
}
