// All screens that show one client share one reading of his claims.
import { useEffect, useSyncExternalStore } from 'react'
import { type Sprawa, sprawyLeada } from './caseServices'
import type { ClaimsContext } from './claimsContext'

export interface SprawyLeada {
  /** Null while they load, and when they never could be read. */
  sprawy: Sprawa[] | null
  /** The latest reading has failed: say so, rather than that there are none. */
  hasFailed: boolean
}

interface Entry {
  leadId: string
  shown: SprawyLeada
  read(): void
}

const nothing: SprawyLeada = { sprawy: null, hasFailed: false }
const entries = new Map<string, Entry>()
const screens = new Set<() => void>()

function subscribe(redraw: () => void): () => void {
  screens.add(redraw)
  return () => screens.delete(redraw)
}

function addEntry(key: string, ctx: ClaimsContext, leadId: string): void {
  let latest: Promise<unknown> | undefined
  const entry: Entry = {
    leadId,
    shown: nothing,
    read() {
      const reading = sprawyLeada(ctx, leadId).then(
        (sprawy) => ({ sprawy, hasFailed: false }),
        () => ({ sprawy: entry.shown.sprawy, hasFailed: true }),
      )
      latest = reading
      void reading.then((shown) => {
        if (latest !== reading) return
        entry.shown = shown
        screens.forEach((redraw) => redraw())
      })
    },
  }
  entries.set(key, entry)
  entry.read()
}

/** The client's claims that the signed-in agent keeps. Without `enabled` nothing is read. */
export function useSprawyLeada(ctx: ClaimsContext, leadId: string | undefined, enabled: boolean): SprawyLeada {
  const key = enabled && leadId ? `${ctx.user.uid} ${leadId}` : null
  useEffect(() => {
    if (key && leadId && !entries.has(key)) addEntry(key, ctx, leadId)
  }, [key, leadId, ctx])
  return useSyncExternalStore(subscribe, () => (key && entries.get(key)?.shown) || nothing)
}

/** To be called after a change of one of the client's claims: whatever shows them reads them anew. */
export function odswiezSprawyLeada(leadId: string): void {
  for (const entry of entries.values()) if (entry.leadId === leadId) entry.read()
}
