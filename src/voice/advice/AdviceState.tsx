import { Sparkles } from 'lucide-react'
import type { ReactNode } from 'react'
import { EmptyState } from '@/ui/EmptyState'
import { Spinner } from '@/ui/Spinner'
import type { Advice } from './askTrainer'

interface Props<Answer> {
  advice: Advice<Answer> | null
  waitingTitle: string
  waitingText: string
  failure: ReactNode
  children: (answer: Answer) => ReactNode
}

/** The trainer's answer, or what stands in its place: the wait, the reason why there is none, a failure. */
export function AdviceState<Answer>({ advice, waitingTitle, waitingText, failure, children }: Props<Answer>) {
  if (advice?.answer) return children(advice.answer)
  if (advice) return advice.notice ? <EmptyState icon={Sparkles} title={advice.notice} /> : failure
  return (
    <div role="status" className="flex flex-col items-center pt-10 pb-4 text-accent-text">
      <Spinner size={24} />
      <EmptyState title={waitingTitle} text={waitingText} className="pt-3" />
    </div>
  )
}
