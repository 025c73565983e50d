import type { Lead } from '@/core/records/lead'
import { db } from '@/platform/database'
import { type SprawyLeada, useSprawyLeada } from '../caseCache'
import type { ClaimsContext } from '../claimsContext'
import { type ClaimsViewer, keepsClaimsOf, useClaimsPilot } from '../claimsViewer'

export interface ClaimsOfClient extends ClaimsViewer {
  /** As the portfolio has opened it. */
  lead: Lead
}

interface SzkodyKlienta extends SprawyLeada {
  pilot: boolean
  ctx: ClaimsContext
}

export function useSzkodyKlienta({ user, orgId, lead }: ClaimsOfClient): SzkodyKlienta {
  const pilot = useClaimsPilot({ user, orgId })
  const ctx = { db, user, orgId: lead.orgId || orgId, orgIdKonta: orgId }
  return { pilot, ctx, ...useSprawyLeada(ctx, lead, pilot, { jakoMenadzer: !keepsClaimsOf(lead, user) }) }
}
