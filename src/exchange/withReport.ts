import { errorMessage } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'

/** Tells how a request went, and whether it succeeded. */
export async function withReport(request: Promise<unknown>, success: string): Promise<boolean> {
  try {
    await request
    setAiToast({ type: 'success', message: success })
    return true
  } catch (error) {
    setAiToast({ type: 'error', message: errorMessage(error) })
    return false
  }
}
