import { toLowerTrimmed } from '@/core/contact/emails'
import {
  dataPath,
  organizationPath,
  organizationsCollection,
  privateUsersCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import type { Role, UserProfile } from '@/core/records/user'
import { czyRolaMenadzera, isRealOfficeId, noOfficeId } from '@/core/people/roles'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import { drawSupportPin } from '@/core/people/supportPin'
import { currentLanguage, section, translate } from '@/core/texts/text'
import type { ActionReport } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { errorCode, errorMessage, UserError } from '@/core/texts/userError'
import { createLogin } from '@/platform/accounts'
import { countDocuments, db, documentIdIn, runBatch, where } from '@/platform/database'
import { seedSampleClients } from '@/leads/sampleClients/seedSampleClients'

export interface NewUser {
  name: string
  email: string
  password: string
  role: Role
  /** Of the system's owner only: an office that exists, or the name of one to found. */
  orgId?: string
  newOrgName?: string
}

type Creator = Pick<UserProfile, 'email' | 'role' | 'orgId'>

interface Place {
  orgId: string
  role: Role
  newOfficeName?: string
}

const text = section('sek.kontaIZaproszenia')
const mostDraws = 20

const failureKeys: Record<string, string> = {
  'auth/email-already-in-use': 'sek.kontaIZaproszenia.emailZajety',
  'auth/weak-password': 'sek.kontaIZaproszenia.hasloZaSlabe',
}

const idLetters = (words: string) => words.replace(/[^a-z0-9]/g, '')

/** An id that another office or solo account holds would give its clients to a stranger. */
async function drawFreeOrgId(stem: string, numbers: number): Promise<string> {
  for (let draw = 0; draw < mostDraws; draw++) {
    const orgId = `${stem}_${Math.floor(Math.random() * numbers)}`
    const holders = await Promise.all([
      countDocuments(db, [organizationsCollection], [documentIdIn([orgId])]),
      countDocuments(db, dataPath(usersCollection), [where('orgId', '==', orgId)]),
    ])
    if (holders.every((count) => count === 0)) return orgId
  }
  throw new UserError(text('brakWolnegoId'))
}

async function choosePlace(creator: Creator, { email, role, orgId, newOrgName }: NewUser): Promise<Place> {
  if (czyRolaMenadzera(creator)) {
    if (!isRealOfficeId(creator.orgId)) throw new UserError(text('brakBiura'))
    return { orgId: creator.orgId, role: 'Doradca' }
  }
  if (creator.email !== SUPER_ADMIN_EMAIL) throw new UserError(text('brakUprawnien'))

  if (role === 'Manager Zespołu' && newOrgName) {
    const letters = idLetters(newOrgName.toLowerCase())
    // `ind_…` would count as no office at all.
    return { orgId: await drawFreeOrgId(letters === 'ind' ? 'biuro' : letters, 1000), role, newOfficeName: newOrgName }
  }
  if (orgId && orgId !== noOfficeId) return { orgId, role }
  return { orgId: await drawFreeOrgId(`ind_${idLetters(email.split('@')[0])}`, 10_000), role: 'Doradca' }
}

async function createAccount(creator: Creator, newUser: NewUser): Promise<Role> {
  const { name, password } = newUser
  const email = toLowerTrimmed(newUser.email)
  const { orgId, role, newOfficeName } = await choosePlace(creator, newUser)
  // The login comes first: an address that is taken then leaves no empty office behind.
  const uid = await createLogin(email, password, name)

  const createdAt = nowIso()
  const profile: UserProfile = { name, email, role, orgId, createdAt, addedBy: creator.email, isStatic: false }
  await runBatch(db, (batch) => {
    if (newOfficeName) {
      batch.create(organizationPath(orgId), {
        name: newOfficeName,
        id: orgId,
        createdAt,
        status: 'active',
        ownerEmail: email,
      })
    }
    batch.create(userPath(uid), profile)
    batch.create([privateUsersCollection, uid], { supportPin: drawSupportPin() })
  })
  await seedSampleClients(uid, email, orgId, currentLanguage())
  return role
}

/** A manager adds an adviser to his office; the system's owner also founds offices and solo accounts. */
export async function handleRegisterUser({ user }: { user: Creator }, newUser: NewUser): Promise<ActionReport> {
  const name = newUser.name.trim()
  if (!name || !newUser.email || !newUser.password) return { type: 'error', message: text('wypelnijPola') }
  try {
    const role = await createAccount(user, { ...newUser, name })
    return { type: 'success', message: text('utworzonoKonto', { name, role }) }
  } catch (error) {
    console.error('Błąd rejestracji:', error)
    const failure = translate(failureKeys[errorCode(error)] ?? 'sek.kontaIZaproszenia.wystapilBlad')
    const reason = errorMessage(error)
    return { type: 'error', message: reason ? `${failure} (${reason})` : failure }
  }
}
