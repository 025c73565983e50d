import type { OfficeTask } from '@/core/records/secretariat'

/** The fields that name him. */
export const adviserOfOrder = { uid: 'bossUid', email: 'bossEmail', name: 'bossName' }

export const forWholeSecretariat = { assistantUid: null, assistantEmail: null, assistantName: '' }
export const unclaimed = { claimedBy: null, claimedByName: '', claimedAt: null }

/** For whichever of the adviser's assistants takes it first. */
export const freedOrder = { ...forWholeSecretariat, ...unclaimed }

/** The address of whoever has taken it, or the uid of whom it was given to. */
export function holderOfOrder({ claimedBy, assistantUid }: Pick<OfficeTask, 'claimedBy' | 'assistantUid'>) {
  return claimedBy || assistantUid
}
