/*
 * Shows a fixed list of integration instructions, each in a section that starts closed. The texts
 * live in the translations, and this code holds just their keys.
 */
import { BookOpen } from 'lucide-react'
import { Card } from '@/ui/Card'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { runsOffice, type SettingsPanel } from '../../settingsPanel'

/**
 * Pairs of title key and text key, shown in this order. The title key is also the React key, so it
 * must be unique. The const assertion keeps the keys as literals instead of plain strings.
 */
const recipes = [
  ['settings.recipeFormTitle', 'settings.recipeForm'],
  ['settings.recipeWordpressTitle', 'settings.recipeWordpress'],
  ['settings.recipeAutomationTitle', 'settings.recipeAutomation'],
  ['settings.recipeAdsTitle', 'settings.recipeAds'],
  ['settings.recipeSheetTitle', 'settings.recipeSheet'],
  ['settings.recipePhoneTitle', 'settings.recipePhone'],
] as const

function Recipes() {
  const { t } = useText()
  return (
    <Card icon={BookOpen} title={t('settings.recipesTitle')} text={t('settings.recipesDesc')}>
      {recipes.map(([title, text]) => (
        <Section key={title} title={t(title)} defaultOpen={false}>
          <p className="text-sm whitespace-pre-line">{t(text)}</p>
        </Section>
      ))}
    </Card>
  )
}

export default { order: 30, when: runsOffice, Panel: Recipes } satisfies SettingsPanel
