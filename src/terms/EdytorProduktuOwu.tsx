import { useEffect, useState } from 'react'
import { readMoney } from '@/core/amounts/readAmounts'
import type { DodatekPolisy, OwuOdczyt, OwuPolisy, Policy } from '@/core/records/policy'
import type { DaneParametrow } from '@/core/records/terms'
import { dzisIso } from '@/core/time/today'
import { db } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'
import type { ProduktKatalogu } from './catalogue'
import { etykietaSwiadczenia } from './detectorWording'
import { dodatkiTowarzystwa } from './matchProduct'
import { listaDodatkow } from './offeredRiders'
import {
  brakujaceDodatki,
  czyStawkaDzienna,
  dodatkiZParametrow,
  dopasujDodatkiZDokumentu,
  kodSwiadczeniaZNazwy,
} from './policyRiders'
import { czyWersjaZDniaZawarcia, wczytajZweryfikowaneParametry } from './policyTerms'
import { WyborProduktuOwu } from './WyborProduktuOwu'

interface Props {
  polisa: Policy
  katalog: readonly ProduktKatalogu[]
  /** Riders that were read from the policy's document and not taken over yet. */
  odczyt: OwuOdczyt | undefined
  onZmiana: (patch: OwuPolisy) => void
}

function useVerifiedTerms(productId: string | undefined): DaneParametrow | null {
  const [read, setRead] = useState<{ productId: string; dane: DaneParametrow | null } | null>(null)
  useEffect(() => {
    if (!productId) return
    let isWanted = true
    void wczytajZweryfikowaneParametry(db, productId)
      .catch(() => null)
      .then((dane) => isWanted && setRead({ productId, dane }))
    return () => {
      isWanted = false
    }
  }, [productId])
  return read && read.productId === productId ? read.dane : null
}

export function EdytorProduktuOwu({ polisa, katalog, odczyt, onZmiana }: Props) {
  const { t } = useText('szkody.produktOwu')
  const [isChoosing, setChoosing] = useState(false)
  const [showsAll, setShowsAll] = useState(false)
  // A rider that was unticked by mistake can be ticked again, with its sum.
  const [removed, setRemoved] = useState<readonly DodatekPolisy[]>([])

  const { owu, insurer, startDate } = polisa
  const productId = owu?.produktId || polisa.owuProductId
  const product = katalog.find(({ id }) => id === productId)
  const zParametrow = dodatkiZParametrow(useVerifiedTerms(productId))
  const zBiblioteki = dodatkiTowarzystwa(katalog, product, insurer)
  const dodatki = owu?.dodatki ?? []
  const offered = listaDodatkow({
    zBiblioteki,
    zParametrow,
    naPolisie: [...dodatki, ...removed.filter(({ id }) => !dodatki.some((rider) => rider.id === id))],
    wszystkie: showsAll || !product,
  })

  function toggle(rider: DodatekPolisy, ticked: boolean) {
    const stored = dodatki.find(({ id }) => id === rider.id)
    if (stored) setRemoved((old) => [...old.filter(({ id }) => id !== rider.id), stored])
    const others = dodatki.filter(({ id }) => id !== rider.id)
    onZmiana({ dodatki: ticked ? [...others, removed.find(({ id }) => id === rider.id) ?? rider] : others })
  }

  function takeOver({ kiedy, dodatki: read }: OwuOdczyt) {
    const found = dopasujDodatkiZDokumentu(read, [...zBiblioteki.pasujace, ...zBiblioteki.inne])
    const others = dodatki.filter(({ id }) => !found.some((rider) => rider.id === id))
    onZmiana({ dodatki: [...others, ...found], odczytZastosowany: kiedy, zrodlo: 'dokument' })
  }

  return (
    <div className="flex flex-col gap-4">
      {odczyt && (
        <Banner
          action={
            <Button size="sm" onClick={() => takeOver(odczyt)}>
              {t('przejmij')}
            </Button>
          }
        >
          {t('odczyt', { n: odczyt.dodatki.length })}
        </Banner>
      )}
      <div>
        <h4 className="caption mb-1.25">{t('produkt')}</h4>
        {product && !isChoosing ? (
          <div className="flex items-start gap-3">
            <div className="min-w-0 flex-1">
              <p className="font-medium">{product.name}</p>
              <p className="text-sm text-muted">{versionText()}</p>
            </div>
            <Button size="sm" onClick={() => setChoosing(true)}>
              {t('zmien')}
            </Button>
          </div>
        ) : (
          <WyborProduktuOwu
            towarzystwo={insurer}
            nazwa={product ? undefined : polisa.product}
            dataZawarcia={startDate}
            brak={t('brakProduktow')}
            onWybierz={(patch) => {
              onZmiana(patch)
              setChoosing(false)
            }}
            onAnuluj={product && (() => setChoosing(false))}
          />
        )}
      </div>
      <div>
        <div className="mb-1.25 flex items-center justify-between gap-2">
          <h4 className="caption">{t('dodatki')}</h4>
          {product && (
            <Button variant="ghost" size="sm" onClick={() => setShowsAll(!showsAll)}>
              {t(showsAll ? 'mniej' : 'wszystkie')}
            </Button>
          )}
        </div>
        <ul className="divide-y">
          {offered.map((rider) => (
            <RiderRow
              key={rider.id}
              offered={rider}
              stored={dodatki.find(({ id }) => id === rider.id)}
              onTick={(ticked) => toggle(rider, ticked)}
              onChange={(changed) =>
                onZmiana({ dodatki: dodatki.map((old) => (old.id === changed.id ? changed : old)) })
              }
            />
          ))}
        </ul>
      </div>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <p className="caption">{t('zapiszInfo')}</p>
        <Button onClick={() => onZmiana({ zatwierdzono: dzisIso() })}>
          {owu?.zatwierdzono ? t('zatwierdzone', { data: owu.zatwierdzono }) : t('zatwierdz')}
        </Button>
      </div>
      <Gaps missing={brakujaceDodatki(owu, { zBiblioteki: zBiblioteki.pasujace, zParametrow })} />
    </div>
  )

  function versionText(): string {
    const version = owu?.wersja
    if (!version || !(version.dataOd || version.kod) || !czyWersjaZDniaZawarcia(version, startDate)) {
      return t('wersjaBrak')
    }
    return t('wersja', { kod: version.kod, data: version.dataOd })
  }
}

interface RiderRowProps {
  offered: DodatekPolisy
  /** As the policy has it. */
  stored: DodatekPolisy | undefined
  onTick: (ticked: boolean) => void
  onChange: (rider: DodatekPolisy) => void
}

function RiderRow({ offered, stored, onTick, onChange }: RiderRowProps) {
  const { t } = useText('szkody.produktOwu')
  const [typed, setTyped] = useState<string | null>(null)
  const field = czyStawkaDzienna(offered.kod || kodSwiadczeniaZNazwy(offered.nazwa)) ? 'stawka' : 'suma'

  function type(text: string) {
    const amount = text.replace(/[^\d.,]/g, '')
    setTyped(amount)
    if (stored) onChange({ ...stored, [field]: readMoney(amount) || null })
  }

  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-2 py-2">
      <Checkbox
        className="min-w-0 flex-1 basis-48"
        label={
          <>
            {offered.nazwa} {stored?.zDokumentu && <Badge tone="info">{t('zDokumentuPlakietka')}</Badge>}
            {offered.zrodlo === 'owu' && <Badge>{t('zOwu')}</Badge>}
          </>
        }
        checked={!!stored}
        onChange={onTick}
      />
      {stored && (
        <PoleTekstowe
          className="w-48"
          tryb="liczba"
          etykieta={t(field)}
          max={field === 'stawka' ? 9 : 12}
          value={typed ?? String(stored[field] ?? '').replace('.', ',')}
          onChange={type}
          onBlur={() => setTyped(null)}
        />
      )}
    </li>
  )
}

function Gaps({ missing }: { missing: ReturnType<typeof brakujaceDodatki> }) {
  const { t } = useText()
  if (missing.length === 0) return null
  return (
    <Banner title={t('szkody.produktOwu.lukiTytul')}>
      <ul className="my-1.5 flex flex-wrap gap-1.5">
        {missing.map(({ kod, nazwa, produktId }) => (
          <li key={`${produktId} ${kod}`}>
            <Badge tone="outline">{nazwa || t(etykietaSwiadczenia(kod))}</Badge>
          </li>
        ))}
      </ul>
      {t('szkody.produktOwu.lukiInfo')}
    </Banner>
  )
}
