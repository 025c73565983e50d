// Every entry the side menu can hold, in its order. One shows when its target is open to the person.
import {
  Archive,
  BookOpen,
  Bot,
  Briefcase,
  Building2,
  Calendar,
  ChartColumn,
  CircleHelp,
  CircleUserRound,
  Gauge,
  Handshake,
  Headset,
  Inbox,
  LayoutDashboard,
  Lightbulb,
  ListChecks,
  LogOut,
  Mail,
  Network,
  NotebookText,
  Settings,
  ShieldCheck,
  Sparkles,
  Store,
  Users,
  UsersRound,
  Workflow,
  Wrench,
} from 'lucide-react'
import { czyMenadzerBiura, isSuperAdminEmail, noOfficeId } from '@/core/people/roles'
import { SUPER_ADMIN_EMAILS } from '@/core/settings'
import type { Icon } from '@/ui/icon'

/** What decides which entries a person gets. */
export interface MenuRights {
  user: { email?: string | null; strukturaId?: string | null }
  userOrgId: string | null
  currentUserRole: string
  isAdmin: boolean
  hasDelegations: boolean
  hasAssistants: boolean
  /** What an assistant did for him, and nobody does any more. */
  hasOwnMatters: boolean
  polecajacyWlaczone: boolean
  panelKlientaWlaczony: boolean
}

export interface MenuEntry {
  /** A view, or a command. Also the id of the button, by which the guide finds it. */
  id: string
  labelKey: string
  icon: Icon
  shown?: (rights: MenuRights) => boolean
  /** A second line. */
  captionKey?: string
  /** Its counter counts what is overdue. */
  urgent?: boolean
  beta?: boolean
  /** A dot on the icon invites a look. */
  beckons?: boolean
}

export interface MenuGroup {
  id: string
  labelKey: string
  icon: Icon
  entries: MenuEntry[]
}

export interface MenuContent {
  /** Runs of entries, with a line between them. */
  blocks: MenuEntry[][]
  groups: MenuGroup[]
  afterGroups: MenuEntry[]
  footer: MenuEntry[]
}

/** The entries that open no view. */
export const menuCommands = {
  coach: 'guide-analiza-bazy',
  guide: 'guide-przewodnik-pomoc',
  account: 'menu-account',
  signOut: 'menu-sign-out',
} as const

const managesOffice = (rights: MenuRights) => czyMenadzerBiura(rights.currentUserRole, rights.userOrgId)
const hasOffice = (rights: MenuRights) => rights.hasAssistants || rights.hasOwnMatters
const leadsStructure = (rights: MenuRights) => Boolean(rights.user.strukturaId)
const leadsTeam = ({ isAdmin, currentUserRole, userOrgId }: MenuRights) =>
  isAdmin || (currentUserRole === 'Manager Zespołu' && userOrgId !== noOfficeId)

const wholeMenu: MenuContent = {
  blocks: [
    [
      { id: 'secretariat', labelKey: 'nav.secretariat', icon: Headset, shown: (rights) => rights.hasDelegations },
      { id: 'dashboard', labelKey: 'nav.dashboard', icon: LayoutDashboard },
      { id: 'office', labelKey: 'nav.office', icon: Building2, shown: hasOffice },
      { id: 'list', labelKey: 'nav.leads', icon: Users },
      { id: 'calendar', labelKey: 'nav.calendar', icon: Calendar },
      { id: 'tasks', labelKey: 'nav.tasks', icon: ListChecks, urgent: true },
      { id: 'notes', labelKey: 'nav.notes', icon: NotebookText },
    ],
    [
      { id: 'portfolio', labelKey: 'nav.portfolio', icon: Briefcase },
      { id: 'lead_market', labelKey: 'nav.market', icon: Store },
      { id: 'polecajacy', labelKey: 'nav.referrals', icon: Handshake, shown: (rights) => rights.polecajacyWlaczone },
      { id: 'z_panelu', labelKey: 'nav.zPanelu', icon: Inbox, shown: (rights) => rights.panelKlientaWlaczony },
    ],
  ],
  groups: [
    {
      id: 'narzedzia',
      labelKey: 'nav.tools',
      icon: Wrench,
      entries: [
        { id: 'reports', labelKey: 'nav.reports', icon: ChartColumn, shown: (rights) => !managesOffice(rights) },
        { id: 'owu_analyzer', labelKey: 'nav.intelligence', icon: BookOpen },
        { id: 'email_studio', labelKey: 'nav.emailStudio', icon: Mail },
        { id: 'diagram_editor', labelKey: 'diagramEditor.title', icon: Workflow },
        { id: menuCommands.coach, labelKey: 'nav.dailyCoach', icon: Sparkles, beckons: true },
        { id: 'trener_ai', labelKey: 'nav.trainer', icon: Bot, beta: true },
      ],
    },
    {
      id: 'ustawienia',
      labelKey: 'nav.settingsHelp',
      icon: Settings,
      entries: [
        { id: 'settings', labelKey: 'nav.settings', icon: Settings },
        { id: menuCommands.guide, labelKey: 'nav.hologramGuide', icon: CircleHelp },
        {
          id: 'devboard',
          labelKey: 'nav.brainstorm',
          icon: Lightbulb,
          shown: ({ user }) => SUPER_ADMIN_EMAILS.includes(user.email ?? ''),
        },
        { id: 'trash', labelKey: 'nav.archive', icon: Archive },
      ],
    },
  ],
  afterGroups: [
    {
      id: 'super_admin_dashboard',
      labelKey: 'nav.console',
      captionKey: 'nav.consoleCaption',
      icon: ShieldCheck,
      shown: ({ user }) => isSuperAdminEmail(user.email),
    },
  ],
  footer: [
    {
      id: 'panel_menadzera',
      labelKey: 'nav.managerPanel',
      icon: Gauge,
      shown: (rights) => managesOffice(rights) || leadsStructure(rights),
    },
    { id: 'struktura', labelKey: 'nav.structure', icon: Network, shown: leadsStructure },
    { id: 'user_management', labelKey: 'nav.yourTeam', icon: UsersRound, shown: leadsTeam },
    { id: menuCommands.account, labelKey: 'nav.accountCenter', icon: CircleUserRound },
    { id: menuCommands.signOut, labelKey: 'nav.logout', icon: LogOut },
  ],
}

/** The menu of one person. A block or group that is left without entries goes too. */
export function menuFor(rights: MenuRights, mayOpen: (id: string) => boolean): MenuContent {
  const offered = (entries: MenuEntry[]) =>
    entries.filter((entry) => mayOpen(entry.id) && (entry.shown?.(rights) ?? true))

  return {
    blocks: wholeMenu.blocks.map(offered).filter((block) => block.length > 0),
    groups: wholeMenu.groups
      .map((group) => ({ ...group, entries: offered(group.entries) }))
      .filter((group) => group.entries.length > 0),
    afterGroups: offered(wholeMenu.afterGroups),
    footer: offered(wholeMenu.footer),
  }
}

export function holdsEntry(group: MenuGroup, id: unknown): boolean {
  return group.entries.some((entry) => entry.id === id)
}
