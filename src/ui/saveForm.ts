import { changedValues } from '@/core/merging/changedValues'
import { DatabaseError, type Path, type Stored } from '@/core/database/documents'
import { isMap, sameValue } from '@/core/database/storedValues'
import { type FormDraft, isNews, mergeForm, type Replaced } from '@/core/merging/mergeForm'
import { translate, withColon } from '@/core/texts/text'
import { isIsoDay } from '@/core/time/days'
import { dataPL, formatDateTime } from '@/core/time/formatDates'
import { type Database, runTransaction } from '@/platform/database'
import { askConfirm } from './askConfirm'

interface FormRecord<Form, Record> {
  /** The stored record as the form shows it; null where there is none yet. */
  read: (stored: Stored<Record> | null) => Form
  /** The fields to write for what the form has changed. */
  write: (changes: Partial<Form>, stored: Stored<Record> | null) => object
}

/**
 * Stores only what was changed in a form, over what others have stored meanwhile. What they wrote in the same place is
 * shown first. False when the person then goes back to the form, which must keep what was typed.
 */
export function saveForm<Form extends object, Record>(
  db: Database,
  path: Path,
  draft: FormDraft<Form>,
  { read, write }: FormRecord<Form, Record>,
): Promise<boolean> {
  return askingFirst((shown) =>
    runTransaction(db, async (tx) => {
      const stored = await tx.find<Record>(path)
      const now = read(stored)
      // Somebody has deleted it since the form opened.
      if (!stored && !sameValue(draft.opened, now)) throw new DatabaseError('not-found')
      const { merged, replaced } = mergeForm(draft, now)
      if (isNews(replaced, shown)) return replaced
      const changes = changedValues(now, merged)
      if (!stored) tx.create(path, write(changes, stored))
      else if (Object.keys(changes).length > 0) tx.update(path, write(changes, stored))
      return []
    }),
  )
}

/**
 * `save` stores nothing, and gives what it would replace, until that `isNews` no more beside what was `shown`. `nameOf`
 * gives the name of a place whose value alone tells nothing.
 */
export async function askingFirst(
  save: (shown: readonly Replaced[]) => Promise<readonly Replaced[]>,
  nameOf?: (place: string) => string,
): Promise<boolean> {
  const shown: Replaced[] = []
  for (;;) {
    const replaced = await save(shown)
    if (replaced.length === 0) return true
    shown.push(...replaced)
    const describe = ({ place, theirs }: Replaced) => {
      const [name, text] = [nameOf?.(place), textOf(theirs) || '—']
      return name ? `${withColon(name)} ${text}` : text
    }
    const theirs = [...new Set(replaced.map(describe))].join('\n\n')
    const isWanted = await askConfirm({
      message: translate('sek.saveForm.ktosZmienilToSamo', { theirs }),
      confirmLabel: translate('sek.saveForm.zapiszMoje'),
      cancelLabel: translate('sek.saveForm.wroc'),
    })
    if (!isWanted) return false
  }
}

/**
 * The same for a form that a server function stores (`server/functions/frame/sharedForm`). Gives its last answer, or null
 * when the person goes back to the form.
 */
export async function sendForm<Answer>(
  send: (pokazane: readonly Replaced[]) => Promise<Answer>,
  replacedBy: (answer: Answer) => readonly Replaced[] | undefined,
  nameOf?: (place: string) => string,
): Promise<Answer | null> {
  const answers: Answer[] = []
  const isStored = await askingFirst(async (shown) => {
    const answer = await send(shown)
    answers.push(answer)
    return replacedBy(answer) ?? []
  }, nameOf)
  return isStored ? answers[answers.length - 1] : null
}

function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).filter(Boolean).join(', ')
  if (isMap(value)) {
    const shown = Object.entries(value).filter(([name]) => name !== 'id')
    return shown
      .map(([, inner]) => textOf(inner))
      .filter(Boolean)
      .join(' · ')
  }
  if (typeof value === 'number') return String(value)
  if (typeof value === 'boolean') return translate(value ? 'common.yes' : 'common.no')
  if (typeof value !== 'string') return ''
  if (/^\d{4}-\d{2}-\d{2}T\d{2}:/.test(value)) return formatDateTime(value)
  return isIsoDay(value) ? dataPL(value) : (value as string).trim()
}
