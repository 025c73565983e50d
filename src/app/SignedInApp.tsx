import { useState } from 'react'
import type { Account } from '@/core/people/accountWords'
import { CompleteSignupScreen } from '@/auth/CompleteSignupScreen'
import { SmsVerificationScreen } from '@/auth/SmsVerificationScreen'
import type { AutoLockState } from '@/auth/useAutoLock'
import { closeStayingToast, setAiToast, useAiToasts } from '@/ui/aiToast'
import { Notice } from '@/ui/Notice'
import { Toast, ToastCard } from '@/ui/Toast'
import { barBinders, viewTable } from './binders/binderTables'
import { chooseGate, type Gate as GateName } from './gates/chooseGate'
import { EkranNumeruTelefonu } from './gates/EkranNumeruTelefonu'
import { LockdownScreen } from './gates/LockdownScreen'
import { StartScreen } from './gates/StartScreen'
import { readStartAddress, startView } from './navigation/startView'
import { type Session, useSession } from './session/useSession'
import { Workspace } from './Workspace'
import './allScreens.css'

/** The start view, the list and the bars come with the frame, so that nothing jumps into place afterwards. */
export async function prepareFirstScreen(): Promise<void> {
  readStartAddress()
  const binders = [viewTable.get(startView()), viewTable.get('list'), ...barBinders]
  await Promise.allSettled(binders.map((binder) => binder?.file.load()))
}

interface Props {
  account: Account
  lock: AutoLockState
}

export function SignedInApp({ account, lock }: Props) {
  const session = useSession(account, lock)
  const { passing, staying } = useAiToasts()

  return (
    <>
      <Gates session={session} />
      <Toast toast={passing} onClose={() => setAiToast(null)} />
      {staying && (
        <Notice>
          <ToastCard toast={staying} onDismiss={closeStayingToast} />
        </Notice>
      )}
    </>
  )
}

function Gates({ session }: { session: Session }) {
  const [phonePromptSkipped, setPhonePromptSkipped] = useState(false)
  const gate = chooseGate({ ...session, phonePromptSkipped })
  // A lockdown lies over what was open before it.
  const [openGate, setOpenGate] = useState(gate)
  if (gate !== 'lockdown' && gate !== openGate) setOpenGate(gate)

  return (
    <>
      <Gate gate={openGate} session={session} onSkipPhone={() => setPhonePromptSkipped(true)} />
      {gate === 'lockdown' && <LockdownScreen onLogout={session.handleLogout} />}
    </>
  )
}

function Gate({ gate, session, onSkipPhone }: { gate: GateName; session: Session; onSkipPhone: () => void }) {
  const { user, isOnline, setAiToast, handleLogout } = session

  switch (gate) {
    case 'start':
      return <StartScreen isOffline={!isOnline} />
    case 'lockdown':
      return null
    case 'signup':
      return <CompleteSignupScreen user={user} onLogout={handleLogout} />
    case 'sms':
      return <SmsVerificationScreen user={user} setAiToast={setAiToast} onLogout={handleLogout} />
    case 'phone':
      return <EkranNumeruTelefonu user={user} setAiToast={setAiToast} onDone={onSkipPhone} onLogout={handleLogout} />
    case 'open':
      return <Workspace key={user.uid} session={session} />
  }
}
