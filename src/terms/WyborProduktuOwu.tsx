import { useState } from 'react'
import type { OwuPolisy } from '@/core/records/policy'
import { dzisIso } from '@/core/time/today'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Combobox } from '@/ui/Combobox'
import { LoadFailed } from '@/ui/LoadFailed'
import { useLatest } from '@/ui/useLive'
import { useNewest } from '@/ui/useNewest'
import { useText } from '@/ui/useText'
import { useKatalogOwuSzkody } from './catalogue'
import { produktyInnychTowarzystw, produktyTowarzystwa } from './matchProduct'
import { wczytajWersjeOwu, wersjaNaDzien } from './policyTerms'

interface Props {
  towarzystwo: string | undefined
  /** What the policy calls its product: the nearest names stand first. */
  nazwa?: string
  dataZawarcia?: string
  /** What the library does not have. */
  brak: string
  onWybierz: (patch: OwuPolisy) => unknown
  onAnuluj?: () => void
}

/** Links a policy to a product of its insurer, or of another one when that has none such, with the terms that were in force on its first day. */
export function WyborProduktuOwu({ towarzystwo, nazwa, dataZawarcia, brak, onWybierz, onAnuluj }: Props) {
  const { t } = useText('szkody.produktOwu')
  const { katalog, hasFailed, retry } = useKatalogOwuSzkody(db)
  const latest = useLatest()
  const newestOnWybierz = useNewest(onWybierz)
  const [typed, setTyped] = useState('')
  const [chosenId, setChosenId] = useState('')
  if (hasFailed) return <LoadFailed onRetry={retry} />

  /** The nearest names, or all products where nobody has typed a name. */
  function findAmong(productsOf: typeof produktyTowarzystwa) {
    const alike = productsOf(katalog ?? [], towarzystwo, typed || nazwa)
    return typed || alike.length > 0 ? alike : productsOf(katalog ?? [], towarzystwo)
  }
  const own = findAmong(produktyTowarzystwa)
  const products = own.length > 0 ? own : findAmong(produktyInnychTowarzystw)

  async function choose(id: string) {
    const product = products.find((other) => other.id === id)
    if (!product) return
    setChosenId(id)
    const versions = await latest(wczytajWersjeOwu(db, id).catch(() => []))
    await newestOnWybierz.current({
      produktId: id,
      produktNazwa: product.name,
      wersja: wersjaNaDzien(versions, dataZawarcia),
      wybrano: dzisIso(),
    })
    setChosenId('')
  }

  return (
    <div className="flex flex-wrap items-start gap-2">
      <Combobox
        dictated
        className="min-w-56 flex-1"
        label={t('produkt')}
        placeholder={t('szukaj')}
        options={products.map(({ id, name, segment, company }) => ({
          value: id,
          label: name,
          hint: own.length > 0 ? segment : `${company} · ${segment}`,
        }))}
        limit={30}
        value={chosenId}
        onChange={(id) => void choose(id)}
        onSearch={setTyped}
        loading={!katalog || chosenId !== ''}
        disabled={chosenId !== ''}
        empty={brak}
      />
      {onAnuluj && (
        <Button size="lg" onClick={onAnuluj}>
          {t('anuluj')}
        </Button>
      )}
    </div>
  )
}
