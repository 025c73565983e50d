import { isRealOfficeId } from '@/core/people/roles'
import { runsOffice } from '@/settings/settingsPanel'
import type { Root } from '../../root'

/** The office's record may still be on its way, and an empty form would replace what it holds. */
export default ({ user, currentOrgData }: Root) =>
  isRealOfficeId(user.orgId) ? runsOffice({ user }) && currentOrgData : true
