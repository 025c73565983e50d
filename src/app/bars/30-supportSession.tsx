import type { BinderProps } from '../root'
import { handleExitGhostMode } from './handleExitGhostMode'
import { PasekTrybuDucha } from './PasekTrybuDucha'
import { useSupportCountdown } from './useSupportCountdown'

export default function SupportSession({ root }: BinderProps) {
  const { supportSessionEndsAt, currentOrgData, setAiToast } = root
  const secondsLeft = useSupportCountdown(supportSessionEndsAt, setAiToast, handleExitGhostMode)
  return (
    <PasekTrybuDucha officeName={currentOrgData?.name} supportSecondsLeft={secondsLeft} onExit={handleExitGhostMode} />
  )
}
