// All screens that show one client share one reading of his claims.
import { useEffect, useSyncExternalStore } from 'react'
import type { Lead } from '@/core/records/lead'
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
  /** What the client's record said of his claims when they were last read for it. */
  summary: string
  shown: SprawyLeada
  /** One that was just filed shows even where the list cannot be read. */
  read(filed?: Sprawa): Promise<void>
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

type Client = Pick<Lead, 'id' | 'szkodySkrot'>
const summaryOf = ({ szkodySkrot }: Client) => JSON.stringify(szkodySkrot ?? null)

function addEntry(key: string, ctx: ClaimsContext, lead: Client, whose: Whose): void {
  let latest: Promise<unknown> | undefined
  const entry: Entry = {
    leadId: lead.id,
    summary: summaryOf(lead),
    shown: nothing,
    async read(filed) {
      const reading = sprawyLeada(ctx, lead.id, whose).then(
        (sprawy) => ({ sprawy, hasFailed: false }),
        () => ({ sprawy: filed ? [filed, ...(entry.shown.sprawy ?? [])] : entry.shown.sprawy, hasFailed: true }),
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

function readAfter(key: string, summary: string): void {
  const entry = entries.get(key)
  if (!entry || entry.summary === summary) return
  entry.summary = summary
  void entry.read()
}

/**
 * The client's claims that the signed-in agent keeps. Without `enabled` nothing is read. They are read anew when his record
 * tells of others, such as one that a stand-in has filed.
 */
export function useSprawyLeada(
  ctx: ClaimsContext,
  lead: Client,
  enabled: boolean,
  { jakoMenadzer = false }: Whose = {},
): SprawyLeada {
  const key = enabled && lead.id ? [ctx.user.uid, jakoMenadzer && ctx.orgId, lead.id].join(' ') : null
  const summary = summaryOf(lead)
  useEffect(() => {
    if (key && !entries.has(key)) addEntry(key, ctx, lead, { jakoMenadzer })
  }, [key, lead, ctx, jakoMenadzer])
  // Once for each change: another screen may hold an older copy of the client.
  useEffect(() => {
    if (key) readAfter(key, summary)
  }, [key, summary])
  return useSyncExternalStore(subscribe, () => (key && entries.get(key)?.shown) || nothing)
}

/** To be called after a change of one of the client's claims: whatever shows them reads them anew. */
export async function odswiezSprawyLeada(leadId: string, filed?: Sprawa): Promise<void> {
  const ofLead = [...entries.values()].filter((entry) => entry.leadId === leadId)
  await Promise.all(ofLead.map((entry) => entry.read(filed)))
}
