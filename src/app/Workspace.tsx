import { IdleLockOverlay } from '@/auth/IdleLockOverlay'
import { LockScreen } from '@/auth/LockScreen'
import { useLeaveQuestion } from '@/ui/unsavedDraft'
import { useText } from '@/ui/useText'
import { MissingCodeNotice } from './banners/MissingCodeNotice'
import { Binders } from './binders/Binders'
import { backgroundBinders, mayOpenView } from './binders/binderTables'
import { usePrefetch } from './binders/usePrefetch'
import { ConnectionNotice } from './ConnectionNotice'
import { ConsoleLayout } from './ConsoleLayout'
import { GlobalModals } from './GlobalModals'
import { KeptTrainer } from './KeptTrainer'
import { useHeartbeat } from './listeners/useHeartbeat'
import { useHostChannel } from './listeners/useHostChannel'
import { MainLayout } from './MainLayout'
import { hasUnsavedTexts } from './navigation/unsavedTexts'
import { useRoot } from './root'
import { handleLogout as endSession } from './session/handleLogout'
import type { Session } from './session/useSession'

/** The main interface, for a person who has passed every gate. */
export function Workspace({ session }: { session: Session }) {
  // With another language all is drawn anew, whoever words it.
  useText()
  const root = useRoot(session)
  const { user, view, lock, phoneBookLeads, leadsLoaded, isOnline, setPendingDeepLink, handleLogout } = root
  const isConsole = view === 'super_admin_dashboard' && mayOpenView(root, view)

  useLeaveQuestion(hasUnsavedTexts(root))
  useHeartbeat(user, isOnline)
  useHostChannel({ user, leads: phoneBookLeads, leadsLoaded, onNotificationTap: setPendingDeepLink })
  usePrefetch(isOnline && leadsLoaded, root)

  return (
    <>
      <GlobalModals root={root} isConsole={isConsole} />
      <MissingCodeNotice isOnline={isOnline} />
      {isConsole ? <ConsoleLayout root={root} /> : <MainLayout root={root} />}
      <KeptTrainer root={root} />
      <Binders of={backgroundBinders} root={root} />
      {!isOnline && <ConnectionNotice needsSecondFactor={root.twoFactorRequired} />}
      {lock.status === 'idle' && <IdleLockOverlay />}
      {lock.status === 'locked' && (
        <LockScreen
          user={user}
          onUnlock={lock.unlock}
          onUnlockBiometric={lock.unlockBiometric}
          hasPin={lock.hasPin}
          savePin={lock.savePin}
          onLogout={handleLogout}
          onTurnedAway={() => endSession({ reason: 'pin' })}
        />
      )}
    </>
  )
}
