import { reportFailure } from '@/secretariat/reportFailure'
import { setAiToast } from '@/ui/aiToast'

/** Tells how a write ended, and gives whether it succeeded. One that gives false stored nothing, as its person wished. */
export function toldByToast(write: Promise<unknown>, done: string): Promise<boolean> {
  return write.then(
    (result) => {
      if (result === false) return false
      setAiToast({ type: 'success', message: done })
      return true
    },
    (error: unknown) => {
      reportFailure('[Panel zespołu] zapis:', error)
      return false
    },
  )
}
