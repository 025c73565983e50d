import {
  Banknote,
  BookOpen,
  Building2,
  DatabaseBackup,
  Mail,
  Megaphone,
  MessageSquare,
  Network,
  ScrollText,
  Store,
  Users,
  Wrench,
} from 'lucide-react'
import type { Icon } from '@/ui/icon'

export interface ConsoleSection {
  id: string
  labelKey: string
  icon: Icon
}

/** In the order of the menu. One that no piece fills is left out. */
export const consoleSections: readonly ConsoleSection[] = [
  { id: 'users', labelKey: 'sek.SuperAdminDashboard.konta', icon: Users },
  { id: 'offices', labelKey: 'sek.SuperAdminDashboard.biura', icon: Building2 },
  { id: 'struktury', labelKey: 'sek.SuperAdminDashboard.struktury', icon: Network },
  { id: 'journal', labelKey: 'sek.SuperAdminDashboard.dziennikTytul', icon: ScrollText },
  { id: 'news', labelKey: 'sek.SuperAdminDashboard.ogloszenia', icon: Megaphone },
  { id: 'money', labelKey: 'sek.SuperAdminDashboard.pieniadze', icon: Banknote },
  { id: 'gielda', labelKey: 'sek.SuperAdminDashboard.gielda', icon: Store },
  { id: 'email_automation', labelKey: 'sek.SuperAdminDashboard.studioMaili', icon: Mail },
  { id: 'owu_ingestor', labelKey: 'sek.SuperAdminDashboard.bazaWiedzy', icon: BookOpen },
  { id: 'messages', labelKey: 'sek.SuperAdminDashboard.wiadomosci', icon: MessageSquare },
  { id: 'backup', labelKey: 'sek.SuperAdminDashboard.kopia', icon: DatabaseBackup },
  { id: 'care', labelKey: 'sek.SuperAdminDashboard.narzedzia', icon: Wrench },
]
