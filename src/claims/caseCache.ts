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
  read(): Promise<void>
}

/** Whose claims: the agent's own, or for a manager those of his office. */
type Whose = Parameters<typeof sprawyLeada>[2]

const nothing: SprawyLeada = { sprawy: null, hasFailed: false }
const entries = new Map<string, Entry>()
const screens = new Set<() => void>()

function subscribe(redraw: () => void): () => void {
  screens.add(redraw)
  return () => screens.delete(redraw)
}

function addEntry(key: string, ctx: ClaimsContext, leadId: string, whose: Whose): void {
  let latest: Promise<unknown> | undefined
  const entry: Entry = {
    leadId,
    shown: nothing,
    async read() {
      const reading = sprawyLeada(ctx, leadId, whose).then(
        (sprawy) => ({ sprawy, hasFailed: false }),
        () => ({ sprawy: entry.shown.sprawy, hasFailed: true }),
      )
      latest = reading
      const shown = await reading
      if (latest !== reading) return
      entry.shown = shown
      screens.forEach((redraw) => redraw())
    },
  }
  entries.set(key, entry)
  void entry.read()
}

/** The client's claims that the signed-in agent keeps. Without `enabled` nothing is read. */
export function useSprawyLeada(
  ctx: ClaimsContext,
  leadId: string | undefined,
  enabled: boolean,
  { jakoMenadzer = false }: Whose = {},
): SprawyLeada {
  const key = enabled && leadId ? [ctx.user.uid, jakoMenadzer && ctx.orgId, leadId].join(' ') : null
  useEffect(() => {
    if (key && leadId && !entries.has(key)) addEntry(key, ctx, leadId, { jakoMenadzer })
  }, [key, leadId, ctx, jakoMenadzer])
  return useSyncExternalStore(subscribe, () => (key && entries.get(key)?.shown) || nothing)
}

/** To be called after a change of one of the client's claims: whatever shows them reads them anew. */
export async function odswiezSprawyLeada(leadId: string): Promise<void> {
  const ofLead = [...entries.values()].filter((entry) => entry.leadId === leadId)
  await Promise.all(ofLead.map((entry) => entry.read()))
}
