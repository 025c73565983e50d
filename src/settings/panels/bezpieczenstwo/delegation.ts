import { isRealOfficeId } from '@/core/roles'
import { DelegationPanel } from '@/auth/security/DelegationPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default {
  order: 70,
  when: ({ userOrgId }) => isRealOfficeId(userOrgId),
  Panel: DelegationPanel,
} satisfies SettingsPanel
