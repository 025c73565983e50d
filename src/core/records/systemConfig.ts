import type { ServerTime } from '../database/documents'
import type { RolloutSwitch } from '../people/rollout'

/** The installation's switchboard, which every signed-in page listens to. */
export interface SystemConfig {
  /** Every page reloads once when this moves on. */
  lastForceRefresh?: ServerTime | null
  lockdown?: boolean
  pilotSzkody?: RolloutSwitch
  panelKlienta?: RolloutSwitch & { luki?: boolean }
}

export interface SystemAnnouncement {
  title: string
  body: string
  type: 'info' | 'warning' | 'update'
  createdAt: ServerTime | null
  author: string
  active: boolean
}
