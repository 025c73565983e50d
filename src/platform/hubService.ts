import { errorMessage } from '@/core/userError'
import { idToken } from './accounts/currentAccount'
import { callFunction } from './callFunction'

interface HubAnswer {
  success: boolean
  error?: string
}

/**
 * Changes a lead that was bought on the exchange or has no owner. `history` holds the entries to append.
 * It never rejects: a failure is an answer.
 */
export async function updateCrmLeadAsAdmin(leadId: string, dataUpdates: object): Promise<HubAnswer> {
  try {
    const options = { withoutSignIn: true, headers: { 'X-Agent-Token': await idToken() } }
    const { answer } = await callFunction('hubUpdateLeadAsAdmin', { leadId, dataUpdates }, options)
    return { ...answer, success: answer.success === true }
  } catch (error) {
    return { success: false, error: errorMessage(error) }
  }
}
