import { useEffect, useEffectEvent, useState } from 'react'
import { removeStored } from '@/platform/deviceStore'
import { askOnce } from './askOnce'
import type { Advice } from './askTrainer'
import { keptAnswer } from './keptAdvice'

/** What the device keeps under the key, else a new answer. `advice` is null while the trainer is at work. */
export function useAdvice<Answer extends object>(key: string, generate: () => Promise<Advice<Answer>>) {
  const [advice, setAdvice] = useState<Advice<Answer> | null>(() => {
    const answer = keptAnswer<Answer>(key)
    return answer && { answer }
  })
  const ask = useEffectEvent(() => askOnce(key, generate))

  useEffect(() => {
    if (!advice) void ask().then(setAdvice)
  }, [advice])

  function regenerate() {
    removeStored(key)
    setAdvice(null)
  }

  return { advice, regenerate }
}
