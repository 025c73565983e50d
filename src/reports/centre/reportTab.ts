import type { ReportCoach } from './useReportCoach'
import type { ReportData } from './useReportData'

/** What the tabs of the analytics centre share. */
export interface ReportTabProps {
  data: ReportData
  goal: number
  /** A manager looks at his people. */
  isTeam: boolean
  isWholeOffice: boolean
  coach: ReportCoach
  /** The agent who is looked at closely, by e-mail. */
  selected: string | null
  onSelect: (email: string | null) => void
  getDisplayName: (email: string) => string
}
