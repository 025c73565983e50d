import { useEffect, useEffectEvent } from 'react'
import type { StepAfterCall } from '@/leads/contact/calls'
import type { BinderProps } from '../root'

/** What is typed after one call stays open when the result of the next is stored. */
export default function StepsAfterCalls({ root }: BinderProps) {
  const { stepsAfterCalls, showCallPrompt, isQuickCalendarModalOpen } = root
  const isOpen = { note: showCallPrompt, calendar: isQuickCalendarModalOpen }
  const next = stepsAfterCalls.find(({ window }) => !isOpen[window])

  const take = useEffectEvent((step: StepAfterCall) => {
    root.setStepsAfterCalls((waiting) => waiting.filter((other) => other !== step))
    step.open()
  })
  useEffect(() => {
    if (next) take(next)
  }, [next])

  return null
}
