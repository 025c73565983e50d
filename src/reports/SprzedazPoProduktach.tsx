import { kwotaZl } from '@/core/amounts/formatAmounts'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { type Column, Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { FigureBar } from './centre/FigureBar'
import { OfLeavers } from './OfLeavers'
import type { SprzedazAgenta, SprzedazProduktow } from './salesByProduct'
import { procentZaokraglony } from './statistics'

interface Props {
  dane: SprzedazProduktow | null | undefined
  /** The name of the person with this key. */
  nazwa: (klucz: string) => string
  tytul: string
  podtytul: string
}

/** The period's premium by kind of insurance, for the office and for each agent. */
export function SprzedazPoProduktach({ dane, nazwa, tytul, podtytul }: Props) {
  const { t } = useText('sek.SprzedazPoProduktach')
  if (!dane) return null
  const { produkty, poza, razem, agenci } = dane
  const highest = Math.max(1, ...produkty.map(({ skladka }) => skladka))

  return (
    <Card
      title={tytul}
      text={podtytul}
      actions={
        <div className="text-right">
          <span className="num font-semibold">{`${kwotaZl(razem.skladka)} · ${t('szt', { n: razem.ile })}`}</span>
          {agenci.length > 1 && <OfLeavers total={razem.skladka} rows={agenci.map(({ skladka }) => skladka)} />}
        </div>
      }
    >
      {razem.ile === 0 ? (
        <EmptyState title={t('brakSprzedazy')} />
      ) : (
        <div className="flex flex-col gap-4">
          <div className="grid gap-x-8 gap-y-3 wide:grid-cols-2">
            {produkty.map(({ id, ile, skladka }) => (
              <FigureBar
                key={id}
                label={policyCategoryLabel(id)}
                value={skladka}
                max={highest}
                text={kwotaZl(skladka)}
                note={`${t('szt', { n: ile })} · ${procentZaokraglony(skladka, razem.skladka)}%`}
              />
            ))}
          </div>
          {poza.ile > 0 && (
            <Banner tone="warning">{t('pozaProfilem', { kwota: kwotaZl(poza.skladka), n: poza.ile })}</Banner>
          )}
          {agenci.length > 1 && <AgentTable dane={dane} nazwa={nazwa} />}
        </div>
      )}
    </Card>
  )
}

function AgentTable({ dane, nazwa }: Pick<Props, 'nazwa'> & { dane: SprzedazProduktow }) {
  const { t } = useText('sek.SprzedazPoProduktach')
  const rows = dane.agenci.toSorted((one, other) => other.skladka - one.skladka)
  const columns: Column<SprzedazAgenta>[] = dane.kolumny.map((id) => {
    const best = Math.max(...rows.map(({ produkty }) => produkty[id]?.skladka ?? 0))
    return {
      header: policyCategoryLabel(id),
      align: 'right',
      cell({ produkty }) {
        const own = produkty[id]
        if (!own) return <span className="text-faint">·</span>
        const isBest = own.skladka > 0 && own.skladka === best
        return (
          <span
            className={
              isBest
                ? 'rounded-sm bg-success-soft px-1.5 py-0.5 whitespace-nowrap text-success-text'
                : 'whitespace-nowrap'
            }
          >
            {`${kwotaZl(own.skladka)} · ${own.ile}`}
          </span>
        )
      },
    }
  })

  return (
    <div>
      <Table
        wide
        label={t('agent')}
        className="rounded-md border"
        columns={[
          { header: t('agent'), cell: ({ klucz }) => nazwa(klucz) },
          ...columns,
          {
            header: t('razem'),
            align: 'right',
            cell: ({ skladka }) => <b className="whitespace-nowrap">{kwotaZl(skladka)}</b>,
          },
        ]}
        rows={rows}
        rowKey={({ klucz }) => klucz}
      />
      <p className="caption mt-2">{t('opisTabeli')}</p>
    </div>
  )
}
