import { czyMenadzerBiura } from '@/core/people/roles'
import type { Root } from '../root'

export default ({ currentUserRole, userOrgId, user }: Root) =>
  czyMenadzerBiura(currentUserRole, userOrgId) || user.strukturaId
