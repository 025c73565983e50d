import { changedValues } from '@/core/changedValues'
import type { Path, Stored } from '@/core/database/documents'
import { type FormDraft, mergeForm, type Replaced } from '@/core/mergeForm'
import { translate } from '@/core/text'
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
  return askingFirst((isAccepted) =>
    runTransaction(db, async (tx) => {
      const stored = await tx.find<Record>(path)
      const now = read(stored)
      const { merged, replaced } = mergeForm(draft, now)
      if (!isAccepted(replaced)) return replaced
      const changes = write(changedValues(now, merged), stored)
      if (stored) tx.update(path, changes)
      else tx.create(path, changes)
      return []
    }),
  )
}

/** Saves again once somebody has seen what this replaces. `save` gives that, and stores nothing unless it is accepted. */
export async function askingFirst(
  save: (isAccepted: (replaced: readonly Replaced[]) => boolean) => Promise<readonly Replaced[]>,
): Promise<boolean> {
  const seen = new Set<string>()
  const keyOf = ({ place, theirs }: Replaced) => `${place} ${theirs}`
  for (;;) {
    const replaced = await save((found) => found.every((one) => seen.has(keyOf(one))))
    if (replaced.length === 0) return true
    for (const one of replaced) seen.add(keyOf(one))
    const theirs = [...new Set(replaced.map((one) => one.theirs || '—'))].join('\n\n')
    const isWanted = await askConfirm({
      message: translate('sek.saveForm.ktosZmienilToSamo', { theirs }),
      confirmLabel: translate('sek.saveForm.zapiszMoje'),
      cancelLabel: translate('sek.saveForm.wroc'),
    })
    if (!isWanted) return false
  }
}
