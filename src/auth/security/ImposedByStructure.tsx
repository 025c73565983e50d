import { Lock } from 'lucide-react'
import type { Organization } from '@/core/records/organization'
import { getStructureName } from '@/core/people/structurePolicy'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'

/** Says why a setting of the office cannot be changed here. */
export function ImposedByStructure({ office, className }: { office: Organization | null; className?: string }) {
  const { t } = useText('strukturaUstawienia')
  return (
    <Banner icon={Lock} className={className}>
      {t('blokadaOchrona', { nazwa: getStructureName(office) })}
    </Banner>
  )
}
