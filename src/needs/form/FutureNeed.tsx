import { type ObszarId, obszaryRyzyk } from '@/core/needs/needsCatalogues'
import { limityTekstuApk, type PrzyszlaPotrzeba } from '@/core/needs/needsDocument'
import { warsawToday } from '@/core/time/today'
import { Chip } from '@/ui/Chip'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { tekstSlownikaApk } from './needsLabels'

interface Props {
  area: ObszarId
  need: PrzyszlaPotrzeba | undefined
  onChange: (need: PrzyszlaPotrzeba | undefined) => void
}

/** Browsers without a month field leave the writing to the agent. */
const yearFirst = (typed: string) => typed.replace(/^(\d\d)[./-](\d{4})$/, '$2-$1')

/** What the client has elsewhere, or wants to come back to. */
export function PrzyszloscObszaru({ area, need, onChange }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const polishName = obszaryRyzyk.find(({ id }) => id === area)?.nazwa ?? ''
  const nazwa = tekstSlownikaApk('obszar', area, polishName)

  function press(stan: PrzyszlaPotrzeba['stan']) {
    if (need?.stan === stan) return onChange(undefined)
    onChange({ stan, kiedy: need?.kiedy ?? '', gdzie: stan === 'mam' ? (need?.gdzie ?? '') : '' })
  }
  return (
    <div className="mt-auto flex flex-col gap-2 border-t pt-2">
      <div className="flex gap-1.5">
        <Chip pressed={need?.stan === 'mam'} tone="warning" onClick={() => press('mam')}>
          {t('juzMa')}
        </Chip>
        <Chip pressed={need?.stan === 'pozniej'} tone="warning" onClick={() => press('pozniej')}>
          {t('pozniej')}
        </Chip>
      </div>
      {need && (
        <Field label={t(need.stan === 'mam' ? 'konczySie' : 'kiedyWrocic')}>
          <TextInput
            type="month"
            aria-label={t('miesiac', { nazwa })}
            placeholder={warsawToday().slice(0, 7)}
            value={need.kiedy}
            onChange={(kiedy) => onChange({ ...need, kiedy: yearFirst(kiedy) })}
          />
        </Field>
      )}
      {need?.stan === 'mam' && (
        <PoleTekstowe
          etykieta={t('gdzie')}
          tryb="krotkie"
          max={100}
          maxLength={limityTekstuApk.krotki}
          podpowiedz={t('npPzu')}
          value={need.gdzie}
          onChange={(gdzie) => onChange({ ...need, gdzie })}
        />
      )}
    </div>
  )
}
