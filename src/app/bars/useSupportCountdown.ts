import { useEffect, useEffectEvent } from 'react'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { useNow } from '@/ui/useNow'

const farewellMs = 3000

/** The whole seconds left of the agent's consent. When they run out it says so and, a moment later, leaves. */
export function useSupportCountdown(
  /** `closed` when the agent took his consent back. */
  endsAt: number | 'closed' | null,
  setAiToast: SetToast,
  leave: () => unknown,
): number {
  const now = useNow(1000)
  const isClosed = endsAt === 'closed'
  const secondsLeft = endsAt && !isClosed ? Math.max(0, Math.floor((endsAt - now.getTime()) / 1000)) : 0
  const isOver = endsAt !== null && secondsLeft === 0
  const leaveNow = useEffectEvent(leave)

  useEffect(() => {
    if (!isOver) return
    setAiToast({
      type: 'warning',
      title: translate('sek.App.koniecZgody'),
      message: translate(isClosed ? 'sek.App.agentZamknalDostep' : 'sek.App.minelo5MinutZgodyAgentaWychodze'),
    })
    const timer = setTimeout(() => leaveNow(), farewellMs)
    return () => clearTimeout(timer)
  }, [isOver, isClosed, setAiToast])

  return secondsLeft
}
