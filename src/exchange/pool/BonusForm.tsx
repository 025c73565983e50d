import { formatMoney } from '@/core/amounts/formatAmounts'
import { roleLabel } from '@/core/people/roles'
import type { OsobaPuli, StanPuli } from '@/core/records/exchange'
import { withColon } from '@/core/texts/text'
import { StoredFields } from '@/ui/StoredFields'
import type { ActionReport } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Table } from '@/ui/Table'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { type Przydzial, przydzialyZ, sumaPrzydzialow } from './bonusAmounts'

interface Props {
  stan: StanPuli
  showsOffices: boolean
  isBusy: boolean
  /** Tells whether it was done. */
  onShareOut: (przydzialy: Przydzial[], opis: string) => Promise<boolean>
  show: (message: ActionReport) => void
}

const shortestReason = 3
const longestReason = 200

export function BonusForm({ stan, showsOffices, isBusy, onShareOut, show }: Props) {
  const { t } = useText('rozl')
  const [typed, setTyped] = useDraft<Readonly<Record<string, string>>>(
    null,
    '',
    {},
    {
      mayGo: (amounts) => przydzialyZ(amounts).length === 0,
    },
  )
  const [opis, setOpis] = useDraft(null, '', '')
  const przydzialy = przydzialyZ(typed)
  const suma = sumaPrzydzialow(przydzialy)

  async function submit() {
    if (przydzialy.length === 0) return show({ type: 'error', message: t('wybierzOsoby') })
    if (opis.trim().length < shortestReason) return show({ type: 'error', message: t('opisPremii') })
    if (!(await onShareOut(przydzialy, opis))) return
    setTyped({})
    setOpis('')
  }

  return (
    <Card title={t('rozdziel')} text={t('wybierzOsoby')}>
      <StoredFields isStoring={isBusy}>
        <Table<OsobaPuli>
          label={t('rozdziel')}
          rows={stan.osoby}
          rowKey={({ uid }) => uid}
          empty={t('brakOsob')}
          columns={[
            {
              header: t('osoba'),
              cell: ({ imie, rola, zablokowany }) => (
                <>
                  <span className="block font-medium">{imie}</span>
                  <span className="caption block">
                    {roleLabel(rola)}
                    {zablokowany && ` · ${t('zablokowany')}`}
                  </span>
                </>
              ),
            },
            showsOffices && { header: t('biuro'), cell: ({ biuroId }) => stan.nazwyBiur[biuroId] ?? biuroId },
            { header: t('premiaTeraz'), align: 'right', cell: ({ premia }) => formatMoney(premia, 'zł') },
            {
              header: t('kwotaPremii'),
              align: 'right',
              width: 140,
              cell: ({ uid, imie, zablokowany }) => (
                <TextInput
                  size="sm"
                  inputMode="decimal"
                  aria-label={`${withColon(t('kwotaPremii'))} ${imie}`}
                  disabled={zablokowany}
                  value={typed[uid]}
                  onChange={(text) => setTyped({ ...typed, [uid]: text })}
                />
              ),
            },
          ]}
        />
        <div className="mt-4 flex flex-wrap items-end gap-3">
          <div className="min-w-0 flex-1 basis-64">
            <PoleTekstowe etykieta={t('opisPremii')} maxLength={longestReason} value={opis} onChange={setOpis} />
          </div>
          <p className="num flex h-9 items-center font-semibold">{t('suma', { kwota: formatMoney(suma, 'zł') })}</p>
          <Button
            size="lg"
            variant="primary"
            busy={isBusy}
            disabled={przydzialy.length === 0 || suma > (stan.saldo || 0)}
            onClick={() => void submit()}
          >
            {t('rozdziel')}
          </Button>
        </div>
        <p className="caption mt-3">{t('podatek')}</p>
      </StoredFields>
    </Card>
  )
}
