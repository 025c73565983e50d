// The six digits by SMS that activate an account whose address is not confirmed.
import { constantTimeEqual } from 'better-auth/crypto'
import { phoneDigits } from '@/core/contact/phoneNumbers'
import { type CodeKey, codePath, countCodeTry, enforceCodePauses, isRightCode, sendCode } from '../../oneTimeCodes'
import { say } from '../../say'
import type { Services } from '../../services'
import { Refusal } from '../frame/Refusal'

/** What the profile's `smsActivationCode` holds while a code is due. The page can read it, so it is never the code. */
export const activationMark = 'sms'

const keyOf = (uid: string): CodeKey => ['activation', uid]

export const activationCodePath = (uid: string) => codePath(keyOf(uid))

function demandPhoneNumber(phone: string): void {
  if (phoneDigits(phone).length < 9) throw new Refusal(400, say('server.accounts.phoneInvalid'))
}

export async function sendActivationCode(services: Services, uid: string, phone: string): Promise<void> {
  demandPhoneNumber(phone)
  await enforceCodePauses(services, keyOf(uid))
  const textWith = (code: string) => say('server.accounts.activationSms', { code })
  await sendCode(services, keyOf(uid), phone, textWith, { mayStayInOutbox: true })
}

/** Every call counts as a try, also with the installation's master code. */
export async function demandActivationCode(services: Services, uid: string, code: string): Promise<void> {
  const { documents, settings } = services
  await countCodeTry(services, keyOf(uid))
  if (settings.ACTIVATION_MASTER_CODE && constantTimeEqual(code, settings.ACTIVATION_MASTER_CODE)) return
  if (!(await isRightCode(services, documents, keyOf(uid), code))) {
    throw new Refusal(400, say('server.accounts.wrongActivationCode'))
  }
}
