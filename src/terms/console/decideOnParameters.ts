import { serverTime } from '@/core/database/documents'
import { termsProductPath } from '@/core/database/paths'
import type { ParametryOwu } from '@/core/records/terms'
import { auth } from '@/platform/accounts/currentAccount'
import { type Database, runBatch } from '@/platform/database'
import type { Dane } from './parameterEdits'

export type Decision = NonNullable<ParametryOwu['status']>

export interface CheckedParameters {
  productId: string
  /** As they were read. */
  parameters: ParametryOwu | null
  /** With the corrections of whoever checks them. */
  dane: Dane
  /** Others are in force, which stay so until these are approved. */
  areNew: boolean
}

export function decideOnParameters(db: Database, checked: CheckedParameters, status: Decision): Promise<void> {
  const { productId, parameters, dane, areNew } = checked
  const path = (name: string) => termsProductPath(productId, 'parametry', name)
  const isApproved = status === 'zweryfikowane'
  return runBatch(db, (batch) => {
    // Whole: nothing of another edition may stay among them.
    if (!areNew || isApproved)
      batch.set(path('aktualne'), {
        formatWersja: parameters?.formatWersja,
        wersjaId: parameters?.wersjaId,
        status,
        dane,
        zweryfikowal: auth.currentUser?.email ?? null,
        zweryfikowanoAt: serverTime(),
      })
    if (areNew) batch.delete(path('nowe'))
    const rejected = areNew ? 'zweryfikowane' : 'odrzucone'
    const parametry_stan = isApproved ? status : status === 'odrzucone' ? rejected : null
    batch.update(termsProductPath(productId), {
      parametry_stan,
      ...(parametry_stan === null && { parametry_powod: 'w_toku' }),
    })
  })
}
