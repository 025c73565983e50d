import { useMemo } from 'react'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { nazwaLubEmail } from '@/core/people/people'
import type { ActingAs } from '@/core/records/secretariat'
import type { Adviser, AdviserOf, RowPreferences, SessionUser, UserProfile } from '@/core/records/user'
import { languageOf } from '@/core/texts/languages'
import { useText } from '@/ui/useText'
import { useByValue } from '../state/useByValue'

interface Sources {
  user: SessionUser
  /** Also what only this device knows of. */
  rowPreferences: RowPreferences
  crmUsers: readonly Stored<UserProfile>[]
  partners: readonly Stored<UserProfile>[]
  actingAs: ActingAs | null
}

export function useAdviserOf({ user, rowPreferences, crmUsers, partners, actingAs }: Sources): AdviserOf {
  const { language } = useText()
  const own = useByValue<Adviser>({ ...settingsOf({ ...user, id: user.uid }), rowPreferences, language })
  const others = useByValue(advisersAmong([...crmUsers, ...partners]))
  const bossUid = actingAs?.bossUid
  return useMemo(() => adviserFrom(own, others, bossUid), [own, others, bossUid])
}

/** Whoever was switched off is nobody's adviser any more. */
export function advisersAmong(people: readonly Stored<UserProfile>[]): Adviser[] {
  return people.filter(({ isBlocked }) => !isBlocked).map(settingsOf)
}

/** That of the client, else whom one works for, else oneself. */
export function adviserFrom(own: Adviser, others: readonly Adviser[], bossUid?: string): AdviserOf {
  const people = [...others, own]
  const byUid = new Map(people.map((person) => [person.uid, person]))
  const byEmail = new Map(people.map((person) => [person.email, person]))
  const usual = (bossUid && byUid.get(bossUid)) || own
  return (client) =>
    (client?.agentUid ? byUid.get(client.agentUid) : byEmail.get(toLowerTrimmed(client?.agentEmail))) ?? usual
}

function settingsOf(person: Stored<UserProfile>): Adviser {
  const { id, email, rowPreferences, language } = person
  return {
    uid: id,
    email: toLowerTrimmed(email),
    name: nazwaLubEmail(person),
    rowPreferences,
    language: languageOf(language).code,
  }
}
