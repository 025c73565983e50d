import { useEffect, useState } from 'react'
import type { Account } from '@/core/people/accountWords'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { sesjaUniewazniona } from '@/core/people/sessions'
import { appId, SUPER_ADMIN_EMAIL } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { auth } from '@/platform/accounts'
import { db, type DocumentDelivery, listenDocument, setDocument } from '@/platform/database'
import { throwOut } from './handleLogout'

export interface OwnProfile {
  profile: UserProfile | null
  profileState: 'loading' | 'found' | 'missing' | 'refused'
}

/**
 * The live profile, offline from the device's copy. A block, a deletion and "sign out everywhere" end the session at once.
 */
export function useOwnProfile({ uid, email, displayName, visit }: Account): OwnProfile {
  const [own, setOwn] = useState<OwnProfile>({ profile: null, profileState: 'loading' })
  const visitedUid = visit?.uid

  useEffect(() => {
    // Whoever has just signed up has none yet.
    let hadProfile = false
    function receive({ record: profile, fromCache }: DocumentDelivery<UserProfile>) {
      if (profile) {
        hadProfile = true
        // The device's copy may date from a block that has been lifted since.
        const farewell = !visitedUid && !fromCache && farewellFor(profile)
        if (farewell) return void throwOut(farewell)
        setOwn((known) => (known.profile === profile ? known : { profile, profileState: 'found' }))
      } else if (!fromCache && email === SUPER_ADMIN_EMAIL && !visitedUid) {
        setOwn({ profile: restoreOwnerProfile(uid, email, displayName), profileState: 'found' })
      } else if (!fromCache && hadProfile && !visitedUid) {
        void throwOut(translate('sek.SettingsView.kontoZostaloUsuniete'))
      } else if (!fromCache) {
        setOwn({ profile: null, profileState: 'missing' })
      }
    }
    return listenDocument(db, userPath(visitedUid ?? uid), receive, ({ code }) => {
      console.warn('Autosync profilu (błąd niekrytyczny):', code)
      setOwn((known) => (known.profile ? known : { profile: null, profileState: 'refused' }))
    })
  }, [uid, email, displayName, visitedUid])

  return own
}

function farewellFor({ isBlocked, sesjeUniewaznioneAt }: UserProfile): string | null {
  if (isBlocked) return translate('sek.App.kontoZablokowaneTwojDostepDoSystemu')
  const signedInMs = Date.parse(auth.currentUser?.signedInAt ?? '')
  return sesjaUniewazniona(sesjeUniewaznioneAt, signedInMs) ? translate('sesje.wylogowanoWszedzie') : null
}

let restoredProfile: UserProfile | undefined

/** Written once a page: a refused write is taken back, and the profile is then missing again. */
function restoreOwnerProfile(uid: string, email: string, displayName: string): UserProfile {
  if (restoredProfile) return restoredProfile
  const name = displayName || email.split('@')[0]
  restoredProfile = { name, email, role: 'Administrator Systemu', orgId: appId, createdAt: nowIso() }
  setDocument(db, userPath(uid), restoredProfile).catch((error: unknown) => console.warn('[App] owner profile:', error))
  return restoredProfile
}
