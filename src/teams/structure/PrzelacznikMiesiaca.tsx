/*
 * Switches between the current month and the previous one, with labels counted from teraz; the
 * choice itself is kept by the parent.
 */
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import { etykietaMiesiaca, type Przesuniecie } from './structureMonths'

interface Props {
  teraz: number
  przesuniecie: Przesuniecie
  setPrzesuniecie: (offset: Przesuniecie) => void
}

/**
 * Offsets in months from teraz: 0 is the current one, -1 the one before.
 */
const offsets: readonly Przesuniecie[] = [0, -1]

export function PrzelacznikMiesiaca({ teraz, przesuniecie, setPrzesuniecie }: Props) {
  const { t } = useText('strukturaDyrektor')
  return (
    <Segments
      label={t('miesiac')}
      options={offsets.map((value) => ({ value, label: etykietaMiesiaca(teraz, value) }))}
      value={przesuniecie}
      onChange={setPrzesuniecie}
    />
  )
}
