import { useEffect, useEffectEvent } from 'react'
import type { StepAfterCall } from '@/leads/contact/calls'
import { isTyping } from '@/ui/strayTaps'
import type { BinderProps } from '../root'

/** While he types what follows one call, no window about the next one comes over it. */
export default function StepsAfterCalls({ root }: BinderProps) {
  const { stepsAfterCalls, showCallPrompt, isQuickCalendarModalOpen } = root
  const next = showCallPrompt || isQuickCalendarModalOpen ? undefined : stepsAfterCalls[0]

  const take = useEffectEvent((step: StepAfterCall) => {
    root.setStepsAfterCalls((waiting) => waiting.filter((other) => other !== step))
    step()
  })
  useEffect(() => {
    if (!next) return
    if (!isTyping()) return take(next)
    // He is writing about the next client, perhaps on his card, and may not look up. It comes when he presses something.
    const goOn = () => take(next)
    addEventListener('click', goOn)
    return () => removeEventListener('click', goOn)
  }, [next])

  return null
}
