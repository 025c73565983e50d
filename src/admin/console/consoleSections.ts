export interface ConsoleSection {
  id: string
  labelKey: string
}

/** In the order of the menu. One that no piece fills is left out. */
export const consoleSections: readonly ConsoleSection[] = [
  { id: 'users', labelKey: 'sek.SuperAdminDashboard.konta' },
  { id: 'offices', labelKey: 'sek.SuperAdminDashboard.biura' },
  { id: 'struktury', labelKey: 'sek.SuperAdminDashboard.struktury' },
  { id: 'journal', labelKey: 'sek.SuperAdminDashboard.dziennikTytul' },
  { id: 'news', labelKey: 'sek.SuperAdminDashboard.ogloszenia' },
  { id: 'money', labelKey: 'sek.SuperAdminDashboard.pieniadze' },
  { id: 'gielda', labelKey: 'sek.SuperAdminDashboard.gielda' },
  { id: 'email_automation', labelKey: 'sek.SuperAdminDashboard.studioMaili' },
  { id: 'owu_ingestor', labelKey: 'sek.SuperAdminDashboard.bazaWiedzy' },
  { id: 'messages', labelKey: 'sek.SuperAdminDashboard.wiadomosci' },
  { id: 'backup', labelKey: 'sek.SuperAdminDashboard.kopia' },
  { id: 'care', labelKey: 'sek.SuperAdminDashboard.narzedzia' },
]
