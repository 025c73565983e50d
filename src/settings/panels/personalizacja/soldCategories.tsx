/*
 * Lets the user pick the policy categories they sell. The shown list comes from the user's row
 * preferences, or from the structure's policy when that aspect is imposed; then the chips are
 * disabled and a notice is added. A permitted change is saved to the profile at once.
 */
import { Tags } from 'lucide-react'
import { ImposedByStructure } from '@/auth/security/ImposedByStructure'
import { getSoldCategories, policyCategoryCatalog } from '@/core/policies/policyCategories'
import { isPolicyAspectImposed } from '@/core/people/structurePolicy'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { toggled } from '@/ui/option'
import { useText } from '@/ui/useText'
import { saveOwnProfile } from '../../saveOwnProfile'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

function SoldCategories(settings: SettingsProps) {
  const { rowPreferences, orgData } = settings
  const { t } = useText()
  const isImposed = isPolicyAspectImposed(orgData, 'rodzaje')
  // Both sources are put in the same shape, so getSoldCategories settles missing values in one
  // place.
  const sold = getSoldCategories(
    isImposed ? { soldCategories: orgData?.politykaStruktury?.rodzajeSprzedazy } : rowPreferences,
  )

  // An empty choice is dropped, so the last category can't be switched off: from two, removing one
  // saves the other, and removing that one saves nothing. The spread keeps the row switches held
  // in the same object. The promise can be left alone because saveOwnProfile reports its own
  // failures.
  function choose(soldCategories: string[]) {
    if (soldCategories.length > 0)
      void saveOwnProfile(settings, { rowPreferences: { ...rowPreferences, soldCategories } })
  }

  return (
    <Card icon={Tags} title={t('settings.soldCategoriesTitle')} text={t('settings.soldCategoriesDesc')}>
      <ChipGroup
        label={t('settings.soldCategoriesTitle')}
        options={policyCategoryCatalog.map(({ id, labelKey }) => ({ value: id, label: t(labelKey) }))}
        value={sold}
        disabled={isImposed}
        onChange={(id) => choose(toggled(sold, id))}
      />
      {isImposed && <ImposedByStructure office={orgData} className="mt-3" />}
    </Card>
  )
}

export default { order: 20, Panel: SoldCategories } satisfies SettingsPanel
