/*
 * Calls server functions for the administration and turns every failure into an exception, which
 * `withToast` in turn makes a message and `false`.
 */
import { translate } from '@/core/texts/text'
import { errorMessage, UserError } from '@/core/texts/userError'
import { callFunction, explainOffline } from '@/platform/callFunction'
import { setAiToast } from '@/ui/aiToast'

/** The function's answer; a refusal is thrown with its sentence. */
export async function askAdmin<Answer>(name: string, body: object = {}): Promise<Partial<Answer>> {
  // Only a call that failed outright is caught here; an answer that came back with `ok` false is
  // handled below.
  const { ok, answer } = await callFunction<Answer>(name, body).catch((error: unknown) => {
    throw explainOffline(error)
  })
  if (!ok) throw new UserError(answer.message || translate('sek.SuperAdminDashboard.nieUdaloSie'))
  return answer
}

/** Runs an action and tells how it went. */
export async function withToast<Result>(
  action: () => Promise<Result>,
  success: string | ((result: Result) => string),
): Promise<boolean> {
  // `success` runs inside the `try` too, so an exception while building the message ends as an
  // error toast.
  try {
    const result = await action()
    setAiToast({ type: 'success', message: typeof success === 'string' ? success : success(result) })
    return true
  } catch (error) {
    setAiToast({ type: 'error', message: errorMessage(error) || translate('sek.SuperAdminDashboard.nieUdaloSie') })
    return false
  }
}
