// What must not outlast the session, such as a microphone in use. Signing out may take a while, so this comes first.

const endings = new Set<() => void>()

/** `end` runs when the person signs out, while his session still holds. Gives what takes it back. */
export function beforeSignOut(end: () => void): () => void {
  endings.add(end)
  return () => void endings.delete(end)
}

export function endBeforeSignOut(): void {
  for (const end of endings) end()
}
