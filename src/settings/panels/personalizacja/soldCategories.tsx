import { Lock, Tags } from 'lucide-react'
import { getSoldCategories, policyCategoryCatalog } from '@/core/policyCategories'
import { getStructureName, isPolicyAspectImposed } from '@/core/structurePolicy'
import { Banner } from '@/ui/Banner'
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
  const sold = getSoldCategories(
    isImposed ? { soldCategories: orgData?.politykaStruktury?.rodzajeSprzedazy } : rowPreferences,
  )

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
      {isImposed && (
        <Banner icon={Lock} className="mt-3">
          {t('strukturaUstawienia.blokadaOchrona', { nazwa: getStructureName(orgData) })}
        </Banner>
      )}
    </Card>
  )
}

export default { order: 20, Panel: SoldCategories } satisfies SettingsPanel
