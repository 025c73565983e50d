import { errorMessage } from '@/core/texts/userError'
import { callFunction } from '../callFunction'

/** Never fails: leaving another person's account must always go on. */
export async function closeSupportSession(): Promise<void> {
  try {
    await callFunction('endSupportSession')
  } catch (error) {
    console.warn('Nie udalo sie zamknac sesji pomocy technicznej:', errorMessage(error))
  }
}
