import type { WyplataSprawy } from '@/core/records/claim'
import type { useCase } from './useCase'
import type { Sprawa } from '../caseServices'
import type { ClaimsContext } from '../claimsContext'
import type { Drafts } from './useDrafts'

export interface ReportDraft {
  numer: string
  data: string
  kanal: string
}

export interface PayoutDraft {
  kwota: string
  data: string
  opis: string
  polisa?: string
  /** The payout that is being corrected. */
  poprawiana?: WyplataSprawy
}

export interface HealthDraft {
  opis: string
  rozpoznanie: string
  dniSzpitala: string
}

interface CaseDrafts {
  /** What was changed of the report as it is shown. */
  report: Partial<ReportDraft>
  payout: PayoutDraft
  health: HealthDraft
  clarified: string
  dataDecyzji: string
  dataReklamacji: string
  dataZdarzenia: string
  note: string
}

type OpenCase = Omit<ReturnType<typeof useCase>, 'sprawa' | 'error' | 'readingFailed' | 'load'>

/** What every section of the case window gets. */
export interface CasePart extends OpenCase, Drafts<CaseDrafts> {
  ctx: ClaimsContext
  sprawa: Sprawa
  wlasciciel: boolean
  isEditable: boolean
  /** To be asked before what cannot be taken back. */
  ask: (message: string) => Promise<boolean>
  seesHealth: boolean
}
