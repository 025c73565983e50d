import { czyMenadzerBiura } from '@/core/people/roles'
import type { Root, TeamBinderProps } from '../../root'

/** A director who looks into another office does not share out its money. */
export default ({ user, userOrgId }: Root, { team }: TeamBinderProps) =>
  userOrgId === team.orgId && czyMenadzerBiura(user.role, userOrgId)
