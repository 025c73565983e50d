import { useState } from 'react'
import type { Root } from '../root'

/**
 * For a window in which something new is entered: it stays with the adviser for whom it was opened. When he ends the
 * access of the assistant who is typing, the server refuses it, and it does not become hers.
 */
export function useStartedFor(root: Root): Root {
  const { actingAs, ownerEmailForNewRecords } = root
  const [adviser] = useState({ actingAs, ownerEmailForNewRecords })
  return { ...root, ...adviser }
}
