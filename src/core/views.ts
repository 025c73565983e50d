/** The screens of the main area. */
export const viewIds = [
  'dashboard',
  'list',
  'calendar',
  'tasks',
  'notes',
  'settings',
  'trash',
  'kanban',
  'add_lead',
  'portfolio',
  'reports',
  'call_tracker',
  'secretariat',
  'office',
  'team_board',
  'email_studio',
  'owu_analyzer',
  'trener_ai',
  'diagram_editor',
  'lead_market',
  'my_market',
  'polecajacy',
  'z_panelu',
  'user_management',
  'panel_menadzera',
  'struktura',
  'devboard',
  'admin_panel',
  'super_admin_dashboard',
] as const

export type ViewId = (typeof viewIds)[number]

/** Start, back and "return" lead here. */
export const homeView: ViewId = 'dashboard'

/** Moves to another screen, unless work is under way or typed texts would be lost. */
export type ChangeView = (target: ViewId) => void
