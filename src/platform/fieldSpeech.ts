// What is being said into the fields of the page and is no text yet. Whatever saves waits for it.

/**
 * Resolves when the words stand in their field; false when the person would rather stay with them. With `isStaying` the field
 * outlasts the save: a recording only ends, its words come later, and nobody is asked.
 */
type Finish = (isStaying: boolean) => Promise<boolean>

const pending = new Set<Finish>()

/** Until the returned function is called. */
export function holdSpeech(finish: Finish): () => void {
  pending.add(finish)
  return () => void pending.delete(finish)
}

/** This control saves, and does not see to the microphone itself. */
export function awaitsSpeech(control: Element | null | undefined): boolean {
  if (pending.size === 0 || !control?.matches('[data-saves]')) return false
  return !control.closest('[data-mikrofon], [data-zostaw-mikrofon]')
}

/** False when the person would rather not save yet. */
export async function finishSpeech(isStaying = false): Promise<boolean> {
  for (const finish of [...pending]) {
    if (!(await finish(isStaying))) return false
    // Whoever leaves next still has to wait for it.
    if (!isStaying) pending.delete(finish)
  }
  return true
}
