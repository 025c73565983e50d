import { aiModels } from '@/core/ai/aiText'
import { saidWords } from '@/core/ai/personalData'
import { weekdayNamesPl } from '@/core/time/formatDates'
import { localDateKey } from '@/core/time/today'
import { callAiGateway } from './aiGateway'
import { AiRefusal } from './aiRefusal'

export interface PoleMikrofonu {
  klucz: string
  /** The field in Polish words, for the model and for the message that lists what was filled. */
  opis: string
  /** A list is "lista:" and the allowed values with "|" between them. */
  typ?: 'imie' | 'krotkie' | 'tekst' | 'telefon' | 'email' | 'nip' | 'liczba' | 'data' | 'godzina' | `lista:${string}`
}

const SHORTEST_UTTERANCE = 4
const LIST_PREFIX = 'lista:'

export function isUtteranceTooShort(utterance: string): boolean {
  return utterance.trim().length < SHORTEST_UTTERANCE
}

/** Spreads one utterance over a form's fields. Null when no field was recognised; throws only an `AiRefusal`. */
export async function fillFieldsFromUtterance(
  utterance: string,
  fields: readonly PoleMikrofonu[],
  context = 'formularz',
  now = new Date(),
): Promise<Record<string, string> | null> {
  if (isUtteranceTooShort(utterance) || fields.length === 0) return null
  try {
    const prompt = fillingPrompt(utterance, fields, context, now)
    const answer = await callAiGateway(prompt, { model: aiModels.json, expectJson: true, temperature: 0.1 })
    return answer ? recognisedValues(JSON.parse(answer), fields) : null
  } catch (error) {
    if (error instanceof AiRefusal) throw error
    console.error('[KELVO AI] Błąd głównego mikrofonu:', error)
    return null
  }
}

function allowedValues({ typ }: PoleMikrofonu): string[] | undefined {
  return typ?.startsWith(LIST_PREFIX) ? typ.slice(LIST_PREFIX.length).split('|') : undefined
}

function fieldLine(field: PoleMikrofonu): string {
  const allowed = allowedValues(field)
  const type = allowed ? `jedna z wartości: ${allowed.join(', ')}` : field.typ
  return `- "${field.klucz}": ${field.opis}${type ? ` [${type}]` : ''}`
}

function fillingPrompt(utterance: string, fields: readonly PoleMikrofonu[], context: string, now: Date): string {
  return `Jesteś precyzyjnym urządzeniem do wypełniania formularza CRM: ${context}.
Użytkownik podyktował dane jednym ciągiem. Przypisz je do poniższych pól.

WYPOWIEDŹ: "${saidWords(utterance.replaceAll('"', "'"))}"

POLA:
${fields.map(fieldLine).join('\n')}

ZASADY:
- Dziś jest ${localDateKey(now)} (${weekdayNamesPl[now.getDay()].toLowerCase()}). Daty względne ("jutro", "w piątek") zapisz jako RRRR-MM-DD, godziny jako GG:MM.
- Przepisz tylko to, co naprawdę padło. Niczego nie zgaduj i nie wymyślaj; brak informacji to null.
- Telefon zapisz samymi cyframi (z "+" na początku, jeśli padł).
- E-mail zapisz małymi literami; "małpa" to @, "kropka" to kropka.
- Imiona i nazwiska zapisz poprawnie, wielką literą i w mianowniku (nazwisko odmienione sprowadź do formy podstawowej).
- Pole z listą przyjmuje dokładnie jedną z podanych wartości albo null.
- W polach tekstowych (notatki, opisy) zachowaj sens wypowiedzi, bez słów poleceń takich jak "dodaj" czy "wpisz".

ZWRÓĆ TYLKO JSON z kluczami z listy pól (null dla nierozpoznanych).`
}

function recognisedValues(answer: Record<string, unknown>, fields: readonly PoleMikrofonu[]) {
  const values: Record<string, string> = {}
  for (const field of fields) {
    const value = String(answer[field.klucz] ?? '')
    const isEmpty = /^\s*(null)?\s*$/i.test(value)
    if (!isEmpty && (allowedValues(field)?.includes(value) ?? true)) values[field.klucz] = value.trim()
  }
  return Object.keys(values).length > 0 ? values : null
}
