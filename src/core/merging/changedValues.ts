import { sameValue } from '../database/storedValues'

/** The fields that were edited since the record was opened. Only they may be written: others change the rest meanwhile. */
export function changedValues<T extends object>(opened: Partial<T>, edited: T): Partial<T> {
  const fields = Object.entries(edited).filter(([name, value]) => !sameValue(value, opened[name as keyof T]))
  return Object.fromEntries(fields) as Partial<T>
}
