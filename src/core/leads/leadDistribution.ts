// Who gets the clients that other programs hand in.
export type DistributionMode = 'pula' | 'rotacja' | 'wagi' | 'agent'

export interface LeadDistribution {
  tryb: DistributionMode
  /** With "agent": the one who gets them all. */
  agentUid?: string
  /** With "wagi": each person's share; zero leaves him out. */
  wagi?: Record<string, number>
}

export function readLeadDistribution(stored: unknown): LeadDistribution {
  const { tryb, agentUid, wagi } = (stored ?? {}) as Partial<LeadDistribution>
  return {
    tryb: tryb === 'rotacja' || tryb === 'wagi' || tryb === 'agent' ? tryb : 'pula',
    agentUid: typeof agentUid === 'string' ? agentUid : '',
    wagi: wagi && typeof wagi === 'object' ? wagi : {},
  }
}

/** The uid whose turn it is, after `given` leads; null for the office's waiting room. `uids` are in a lasting order. */
export function nextInTurn(distribution: LeadDistribution, uids: readonly string[], given: number): string | null {
  const { tryb, agentUid, wagi = {} } = distribution
  if (tryb === 'agent') return uids.find((uid) => uid === agentUid) ?? null
  if (tryb === 'pula' || uids.length === 0) return null
  if (tryb === 'rotacja') return uids[given % uids.length]
  // Each gets his share within a round, spread over it rather than in one run.
  const weights = uids.map((uid) => Math.max(0, Math.min(100, Math.round(Number(wagi[uid]) || 0))))
  const total = weights.reduce((sum, weight) => sum + weight, 0)
  if (total === 0) return null
  const debts = weights.map(() => 0)
  let chosen = 0
  for (let turn = 0; turn <= given % total; turn++) {
    for (const [index, weight] of weights.entries()) debts[index] += weight
    chosen = debts.indexOf(Math.max(...debts))
    debts[chosen] -= total
  }
  return uids[chosen]
}
