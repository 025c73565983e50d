import type { Option } from '@/ui/option'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import { listAnchors } from '../guideAnchors'
import type { ChangeFilters, ViewMode } from './listFilters'

interface Props {
  viewMode: ViewMode
  watchesApk: boolean
  sellsSeveral: boolean
  onChange: ChangeFilters
}

export function ViewModes({ viewMode, watchesApk, sellsSeveral, onChange }: Props) {
  const { t } = useText()
  const modes: ((Option<ViewMode> & { id?: string }) | false)[] = [
    { value: 'focus', label: t('app.viewPriorities'), id: listAnchors.priorities },
    { value: 'all', label: t('app.viewAll'), id: listAnchors.allLeads },
    { value: 'no_contact', label: t('app.viewNoContact'), id: listAnchors.noContact },
    watchesApk && {
      value: 'bez_apk',
      label: t('sek.GornyPasekListy.bezApk'),
      hint: t('sek.GornyPasekListy.sprzedazeBezKompletnejAnalizyPotrzebKlie'),
    },
    sellsSeveral && { value: 'with_policy', label: t('policyLines.tab') },
  ]
  return (
    <div id={listAnchors.viewModes} className="flex min-w-0">
      <Segments
        label={t('sek.GornyPasekListy.widok')}
        options={modes.filter((mode) => mode !== false)}
        value={viewMode}
        onChange={(mode) => onChange({ viewMode: mode })}
      />
    </div>
  )
}
