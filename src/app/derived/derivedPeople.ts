import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { getFirstName, nameOfChosen, peopleToChoose, withoutAdviser } from '@/core/people/people'
import type { PresenceRecord } from '@/core/records/messages'
import type { ContactAccessLevel, Coworker, SessionUser, UserProfile } from '@/core/records/user'
import { supportAddress } from '@/core/settings'
import type { Translate } from '@/core/texts/text'
import { isPresenceActive } from '@/messaging/presence'
import { useText } from '@/ui/useText'

type Presence = Record<string, PresenceRecord>

/** A colleague, or a partner from another office. */
export interface Contact {
  uid: string
  email: string
  name: string
  role: string
  isExternal: boolean
  isBlocked?: boolean
  accessLevel?: ContactAccessLevel
  avatarUrl: string | null
  isOnline: boolean
}

export function useDerivedPeople(user: SessionUser, crmUsers: readonly Stored<UserProfile>[], presence: Presence) {
  const { t } = useText()
  const allAccounts = withPresence(user, crmUsers, presence)
  const allUsersDisplayList = allAccounts.filter(({ orgId }) => orgId === user.orgId)
  const contacts = contactsOf(user, allUsersDisplayList, presence, t)

  return {
    /** For a super administrator the people of all offices. */
    allAccounts,
    allUsersDisplayList,
    contacts,
    /** Who may be lent a lead. */
    supportAgents: peopleToChoose(contacts).filter(({ accessLevel }) => accessLevel !== 'chat'),
    getSmartFirstName: (email: string) =>
      getFirstName(toLowerTrimmed(email) === user.email && user.name ? user.name : email),
    getDisplayName: (email: string | null | undefined) => {
      if (!email) return t('sek.App.nieznany')
      if (email === withoutAdviser) return nameOfChosen(email, [])
      const address = toLowerTrimmed(email)
      const colleague = crmUsers.find((person) => toLowerTrimmed(person.email) === address)
      return colleague?.name || (address === user.email && (user.name || user.displayName)) || email
    },
  }
}

function withPresence(user: SessionUser, crmUsers: readonly Stored<UserProfile>[], presence: Presence): Coworker[] {
  return crmUsers
    .map((person) => {
      const email = toLowerTrimmed(person.email)
      const lastActive = presence[email]?.lastActive
      const isOnline = email === user.email || email === supportAddress || isPresenceActive(lastActive)
      return { ...person, uid: person.id, isOnline, lastActive }
    })
    .sort((a, b) => (a.name ?? '').localeCompare(b.name ?? '', 'pl'))
}

function contactsOf(user: SessionUser, coworkers: Coworker[], presence: Presence, t: Translate): Contact[] {
  const roles = { full: t('sek.App.partnerPelny'), support: t('app.supportType'), chat: 'Chat' }
  const colleagues = coworkers.map(({ uid, email, name, role, avatarUrl, isBlocked }) => ({
    uid,
    email,
    name,
    role,
    avatarUrl,
    isExternal: false,
    isBlocked,
  }))
  const partners = (user.externalContacts ?? []).map(({ uid, email, name, accessLevel = 'chat' }) => ({
    uid,
    email,
    name: name || email,
    role: roles[accessLevel],
    avatarUrl: null,
    isExternal: true,
    accessLevel,
  }))

  const byEmail = new Map<string, Contact>()
  for (const person of [...colleagues, ...partners]) {
    const email = toLowerTrimmed(person.email)
    if (!email || email === supportAddress || byEmail.has(email)) continue
    const seen = presence[email]
    byEmail.set(email, {
      ...person,
      avatarUrl: person.avatarUrl ?? seen?.avatarUrl ?? null,
      isOnline: isPresenceActive(seen?.lastActive),
    })
  }
  return [...byEmail.values()]
}
