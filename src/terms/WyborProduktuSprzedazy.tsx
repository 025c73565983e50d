/*
 * Offers the library's products of the policy's insurer and reports a choice to the form twice: at
 * once as a name and a link without a version, then with the version for the policy's first day
 * when the versions have been read. The form may change between the two, so the second report
 * starts from the newest policy. With no products to offer, the caller's own field is rendered
 * instead.
 */
import type { ReactNode } from 'react'
import type { OwuPolisy, Policy } from '@/core/records/policy'
import { dzisIso } from '@/core/time/today'
import { db } from '@/platform/database'
import { Combobox } from '@/ui/Combobox'
import { useLatest } from '@/ui/useLive'
import { useNewest } from '@/ui/useNewest'
import { useText } from '@/ui/useText'
import { type ProduktKatalogu, useKatalogOwuSzkody } from './catalogue'
import { produktyTowarzystwa, produktyWedlugRodzaju } from './matchProduct'
import { maProduktOwu, polaczOwu, wczytajWersjeOwu, wersjaNaDzien } from './policyTerms'
import { type Asker, useClaimsAssistance } from './useClaimsAssistance'

interface Props extends Asker {
  polisa: Policy
  onProdukt: (name: string) => void
  /** Both may be called in a row, so the form must build on its newest state. */
  onOwu: (owu: OwuPolisy) => void
  /** The plain field, for whoever gets no list. */
  children: ReactNode
}

/** A policy's product, chosen from the insurer's in the terms library, with the terms of the policy's first day. */
export function WyborProduktuSprzedazy({ polisa, onProdukt, onOwu, children, ...asker }: Props) {
  const { t } = useText('szkody.sprzedaz')
  const { katalog } = useKatalogOwuSzkody(db, useClaimsAssistance(asker))
  const latest = useLatest()
  const newest = useNewest(polisa)
  const { pasujace, pozostale } = produktyWedlugRodzaju(
    produktyTowarzystwa(katalog ?? [], polisa.insurer),
    polisa.policyCategory,
  )
  const products = [...pasujace, ...pozostale]
  if (products.length === 0) return children

  // Headings appear only when both groups have products. With 2 matching and 3 others, places 0
  // and 1 get the first heading and places 2 to 4 the second.
  const isParted = pasujace.length > 0 && pozostale.length > 0
  const options = products.map((product, place) => ({
    value: product.id,
    label: product.name,
    group: isParted ? t(place < pasujace.length ? 'pasujace' : 'pozostale') : undefined,
  }))
  const { owu } = polisa

  async function choose({ id, name }: ProduktKatalogu) {
    // Only a move from one linked product to another empties dodatki and zatwierdzono. A first
    // link, or the same product chosen again, leaves them as polaczOwu returns them.
    const isOther = owu?.produktId && owu.produktId !== id
    onProdukt(name)
    onOwu({
      ...polaczOwu(owu, { produktId: id, produktNazwa: name, wersja: null, wybrano: dzisIso() }),
      ...(isOther && { dodatki: [], zatwierdzono: '' }),
    })
    // A failed read counts as no versions, so the name and link reported above still stand.
    const versions = await latest(wczytajWersjeOwu(db, id).catch(() => []))
    // Meanwhile the form may show another policy, or this one with another product.
    const shown = newest.current
    if (shown.id !== polisa.id || shown.owu?.produktId !== id) return
    // Both the link and the start date come from the newest policy, so edits made during the read
    // are kept.
    onOwu({ ...shown.owu, wersja: wersjaNaDzien(versions, shown.startDate) })
  }

  function keepTyped(name: string) {
    if (maProduktOwu(polisa)) onOwu({ ...owu, produktId: '', produktNazwa: '', wersja: null })
    onProdukt(name)
  }

  return (
    <Combobox
      dictated
      options={options}
      limit={60}
      value={owu?.produktId || polisa.product}
      valueLabel={polisa.product}
      placeholder={t('szukajProdukt')}
      empty={t('brakWynikow')}
      onChange={(id) => {
        const product = products.find((other) => other.id === id)
        if (product) void choose(product)
        else keepTyped('')
      }}
      onCustom={keepTyped}
    />
  )
}
