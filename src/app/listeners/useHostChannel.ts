import { useEffect, useEffectEvent, useRef } from 'react'
import { reloginReason } from '@/auth/deviceMarks'
import { userPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { beforeSignOut } from '@/platform/beforeSignOut'
import { db, updateDocument } from '@/platform/database'
import { hasHostApp, hostContacts, listenToHost, postToHost } from '@/platform/hostChannel'
import { registerNativePush } from '@/platform/native/push'

const announceTries = 15
const announcePauseMs = 500

interface Deps {
  user: SessionUser
  leads: readonly Lead[]
  leadsLoaded: boolean
  onNotificationTap: (data: Record<string, unknown>) => void
}

/**
 * Talks to the phone app around the page: who is signed in, the push token, the clients' numbers.
 * A support visit keeps silent, or the visitor's phone would get the visited person's notifications and clients.
 */
export function useHostChannel({ user, leads, leadsLoaded, onNotificationTap }: Deps): void {
  const { uid, email, isGhost, fcmToken, lastDevice = '' } = user
  const ownToken = useRef('')
  useEffect(() => (isGhost ? undefined : announce(uid, email)), [uid, email, isGhost])

  useEffect(() => {
    if (isGhost) return
    function keepToken(token: string, device: string) {
      ownToken.current = token
      savePushToken(uid, token, device)
    }
    void registerNativePush(
      (token) => keepToken(token, 'android_app'),
      () => {},
      ({ data, title, body }) => {
        if (data?.type) onNotificationTap({ ...data, title: title || data.title || '', body: body || data.body || '' })
      },
    )
    return listenToHost((message) => {
      if (message.type === 'TOKEN_SUCCESS') keepToken(message.pushToken, 'caught_by_radar')
      // Often the answer to the announcement, so it must be heard before anything else has loaded.
      else onNotificationTap(message.payload)
    })
  }, [uid, isGhost, onNotificationTap])

  const silencePhone = useEffectEvent(() => {
    // Another phone may have taken its place. The weekly sign-out leaves the person his reminders.
    if (ownToken.current && ownToken.current === fcmToken && reloginReason() !== 'weekly') forgetPushToken(uid)
    ownToken.current = ''
  })
  useEffect(() => beforeSignOut(() => silencePhone()), [])

  // A new password silences every phone, and this one is still signed in.
  useEffect(() => {
    if (!isGhost && fcmToken === null && ownToken.current) savePushToken(uid, ownToken.current, lastDevice)
  }, [uid, isGhost, fcmToken, lastDevice])

  const leadCount = leadsLoaded && !isGhost ? leads.length : 0
  const syncContacts = useEffectEvent(() => {
    const contacts = hasHostApp() ? hostContacts(leads) : []
    if (contacts.length > 0) postToHost({ type: 'SYNC_CONTACTS', contacts, silent: true })
  })
  useEffect(() => {
    if (leadCount > 0) syncContacts()
  }, [leadCount])
}

/** The host may put its channel into the page late. Gives the function that stops trying. */
function announce(uid: string, email: string): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  function attempt(triesLeft: number) {
    if (postToHost({ type: 'AUTH_SUCCESS', uid, email }) || triesLeft === 1) return
    timer = setTimeout(attempt, announcePauseMs, triesLeft - 1)
  }
  attempt(announceTries)
  return () => clearTimeout(timer)
}

function savePushToken(uid: string, token: string, lastDevice: string): void {
  const fields = {
    fcmToken: token,
    nativePushToken: token,
    notificationsEnabled: true,
    lastDevice,
    lastMobileActive: nowIso(),
  }
  // The phone reports its token again at its next start.
  updateDocument(db, userPath(uid), fields).catch(() => {})
}

/** Notifications name clients, and whoever uses the phone next would see them. */
function forgetPushToken(uid: string): void {
  updateDocument(db, userPath(uid), { fcmToken: null, nativePushToken: null }).catch(() => {})
}
