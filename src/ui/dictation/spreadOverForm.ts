// What the main microphone of a form does with an utterance, and what it then has to say.
import { normalizeDictation, type TrybDyktowania } from '@/core/ai/dictatedText'
import { section } from '@/core/texts/text'
import { AiRefusal, SWITCHED_OFF } from '@/platform/aiRefusal'
import { fillFieldsFromUtterance, isUtteranceTooShort, type PoleMikrofonu } from '@/platform/fillFieldsFromUtterance'

export interface DictatedForm {
  pola: readonly PoleMikrofonu[]
  /** What the form holds now. */
  wartosci?: object
  /** The form in Polish words, for the model. */
  kontekst?: string
  /** Which filled fields may be replaced: all, or those with the listed keys. */
  nadpisz?: boolean | readonly string[]
}

export interface FillingOutcome {
  tekst: string
  /** The new values by key; none when nothing was filled. */
  values?: Record<string, string>
  /** What was said, when none of it reached the form. */
  unusedUtterance?: string
}

const text = section('sek.GlownyMikrofon')
const shapedTypes: readonly TrybDyktowania[] = ['imie', 'krotkie', 'telefon', 'email', 'nip', 'liczba']

/** `form` is read again after the answer, since the person may have typed in the meantime. */
export async function spreadOverForm(utterance: string, form: () => DictatedForm): Promise<FillingOutcome> {
  if (isUtteranceTooShort(utterance)) return { tekst: text('zaKrotka') }
  const failed = (tekst: string) => ({ tekst, unusedUtterance: utterance })
  try {
    const answer = await fillFieldsFromUtterance(utterance, form().pola, form().kontekst)
    return answer ? fill(form(), answer) : failed(text('nieRozpoznalem'))
  } catch (error) {
    if (!(error instanceof AiRefusal)) return failed(text('nieUdaloSiePrzetworzyc'))
    return failed(error.status === SWITCHED_OFF ? text('analizaWylaczona') : error.notice)
  }
}

function fill(form: DictatedForm, answer: Record<string, string>): FillingOutcome {
  const recognised = form.pola.filter(({ klucz }) => klucz in answer)
  const kept = recognised.filter((field) => isKept(field, form))
  const filled = recognised.filter((field) => !kept.includes(field))
  if (filled.length === 0) return { tekst: text('wszystkieWypelnione') }

  const values = Object.fromEntries(filled.map((field) => [field.klucz, shaped(answer[field.klucz], field)]))
  const named = (fields: PoleMikrofonu[]) => ({ pola: fields.map(({ opis }) => opis).join(', ') })
  const sentences = [
    text('uzupelniono', named(filled)),
    kept.length > 0 && text('zostawilem', named(kept)),
    text('sprawdzIPopraw'),
  ]
  return { values, tekst: sentences.filter(Boolean).join(' ') }
}

function isKept({ klucz }: PoleMikrofonu, { wartosci = {}, nadpisz = false }: DictatedForm): boolean {
  const mayReplace = typeof nadpisz === 'boolean' ? nadpisz : nadpisz.includes(klucz)
  return !mayReplace && String(Reflect.get(wartosci, klucz) ?? '').trim() !== ''
}

function shaped(value: string, { typ }: PoleMikrofonu): string {
  const tryb = shapedTypes.find((type) => type === typ)
  return normalizeDictation(value, tryb) || value
}
