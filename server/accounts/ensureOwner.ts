import { randomBytes } from 'node:crypto'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { Refusal } from '../functions/frame/Refusal'
import type { Services } from '../services'

export interface Owner {
  uid: string
  email: string
  /** To be shown once. Null when the password is the setting's. */
  generatedPassword: string | null
}

/** Gives an empty installation its owner's account. Null when there are accounts already. */
export async function ensureOwner({
  accounts,
  documents,
  settings,
}: Pick<Services, 'accounts' | 'documents' | 'settings'>): Promise<Owner | null> {
  if (!(await accounts.isEmpty())) return null

  const [email] = settings.SUPER_ADMIN_EMAILS
  const [name] = email.split('@')
  const password = settings.OWNER_PASSWORD ?? randomBytes(12).toString('base64url')
  const login = await accounts.createAccount({ email, password, name, emailVerified: true }).catch((error) => {
    // Another server on the same database was quicker.
    if (error instanceof Refusal && error.fields.code === 'auth/email-already-in-use') return null
    throw error
  })
  if (!login) return null

  const profile: UserProfile = {
    name,
    email,
    role: 'Administrator Systemu',
    orgId: settings.APP_ID,
    createdAt: nowIso(),
  }
  await documents.set(userPath(login.uid), profile)
  return { uid: login.uid, email, generatedPassword: settings.OWNER_PASSWORD ? null : password }
}
