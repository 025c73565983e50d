import type { BinderProps } from '../root'
import { handleExitGhostMode } from './handleExitGhostMode'
import { PasekTrybuDucha } from './PasekTrybuDucha'
import { useConsentClosed } from './useConsentClosed'
import { useSupportCountdown } from './useSupportCountdown'

export default function SupportSession({ root }: BinderProps) {
  const { user, supportSessionEndsAt, currentOrgData, setAiToast } = root
  const isClosed = useConsentClosed(user.uid, supportSessionEndsAt)
  const endsAt = isClosed ? 'closed' : supportSessionEndsAt
  const secondsLeft = useSupportCountdown(endsAt, setAiToast, handleExitGhostMode)
  return (
    <PasekTrybuDucha officeName={currentOrgData?.name} supportSecondsLeft={secondsLeft} onExit={handleExitGhostMode} />
  )
}
