export interface ReadingMarks {
  setLeadsBeingRead: (change: (ids: string[]) => string[]) => void
}

/** The client's card shows that the AI is reading about him. Nobody waits for it: what was written is stored already. */
export async function whileRead(
  { setLeadsBeingRead }: ReadingMarks,
  leadId: string,
  work: () => Promise<void>,
): Promise<void> {
  setLeadsBeingRead((ids) => [...ids, leadId])
  try {
    await work()
  } finally {
    setLeadsBeingRead((ids) => ids.toSpliced(ids.indexOf(leadId), 1))
  }
}
