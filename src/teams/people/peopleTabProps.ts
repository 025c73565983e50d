import type { SygnalMenadzera } from '@/reports/team/managerSignals'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { SumaZespolu } from '@/reports/team/teamResults'
import type { CardDrafts } from './cardDrafts'
import type { AboutAgent } from './teamRecords'
import type { TeamRecords } from './useTeamRecords'

export interface PeopleTabProps {
  w: WynikOsoby
  razem: SumaZespolu
  sygnaly: readonly SygnalMenadzera[]
  /** The person and his office. */
  agent: AboutAgent
  me: { uid: string; name: string }
  records: TeamRecords
  drafts: CardDrafts
  /** A function gets what stands there by then, for whoever has waited for something. */
  change: (drafts: Partial<CardDrafts> | ((now: CardDrafts) => Partial<CardDrafts>)) => void
}
