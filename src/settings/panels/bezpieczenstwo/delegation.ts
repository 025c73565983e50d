/*
 * Registers DelegationPanel as a settings panel, for users whose userOrgId passes isRealOfficeId.
 */
import { isRealOfficeId } from '@/core/people/roles'
import { DelegationPanel } from '@/secretariat/grants/DelegationPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default {
  order: 70,
  when: ({ userOrgId }) => isRealOfficeId(userOrgId),
  Panel: DelegationPanel,
} satisfies SettingsPanel
