import { useState } from 'react'
import { formatMoney, shortMoney } from '@/core/amounts/formatAmounts'
import { marketRules } from '@/core/leads/marketLeads'
import { listingLimits, type ListingTerms } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { isPolicyActiveOn, policyTitle } from '@/core/policies/policies'
import { boughtPolicies } from '@/core/policies/sales'
import { dzisIso } from '@/core/time/today'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'

export const firstListingTerms: ListingTerms = { settlementType: 'flat', price: 50, splitPercent: 20, marketNote: '' }

const longestDictation = 300
const sellersShare = 0.8

interface Props {
  leadToMarket: Lead
  /** What was chosen last. */
  terms: ListingTerms
  onList: (terms: ListingTerms) => unknown
  onClose: (terms: ListingTerms) => void
}

export function OknoWystawieniaNaGielde({ leadToMarket, terms: chosen, onList, onClose }: Props) {
  const { t } = useText()
  const [terms, setTerms] = useState(chosen)
  const { settlementType, price, splitPercent, marketNote } = terms
  const isSplit = settlementType === 'split'
  const running = boughtPolicies(leadToMarket).filter((policy) => isPolicyActiveOn(policy, dzisIso()))
  const change = (changes: Partial<ListingTerms>) => setTerms({ ...terms, ...changes })

  return (
    <Dialog
      needsConnection
      dirty={marketNote !== chosen.marketNote}
      title={t('sek.OknoWystawieniaNaGielde.wystawNaGielde')}
      subtitle={t('sek.OknoWystawieniaNaGielde.strefaWymianyB2b')}
      submitLabel={
        isSplit
          ? t('sek.OknoWystawieniaNaGielde.wystawJakoSplit', { listingSplitPercent: splitPercent })
          : t('sek.OknoWystawieniaNaGielde.wystawZaPln', { listingPrice: price })
      }
      submitDisabled={!marketNote.trim()}
      onSubmit={() => onList(terms)}
      onClose={() => onClose(terms)}
    >
      <Banner>{t('app.marketDetachInfo', { name: leadToMarket.name ?? '' })}</Banner>
      {running.length > 0 && (
        <Banner tone="warning">
          {t('sek.OknoWystawieniaNaGielde.polisyBezEwidencji', { polisy: running.map(policyTitle).join(', ') })}
        </Banner>
      )}
      <PoleTekstowe
        etykieta={t('sek.OknoWystawieniaNaGielde.krotkaNotatkaDlaKupujacegoAgenta')}
        podpowiedz={t('sek.OknoWystawieniaNaGielde.npSzukaZyciaAleWykluczaGenerali')}
        wiersze={3}
        max={longestDictation}
        value={marketNote}
        onChange={(note) => change({ marketNote: note })}
      />
      <Segments
        block
        label={t('sek.OknoWystawieniaNaGielde.rozliczenie')}
        options={[
          { value: 'flat', label: t('app.marketFlatPrice') },
          { value: 'split', label: t('app.marketSplitPrice') },
        ]}
        value={settlementType}
        onChange={(value) => change({ settlementType: value })}
      />
      {isSplit ? (
        <>
          <Slider
            label={t('app.marketSplitPct')}
            text={`${splitPercent}% SPLIT`}
            {...listingLimits.splitPercent}
            value={splitPercent}
            onChange={(value) => change({ splitPercent: value })}
          />
          <p className="text-sm text-muted">{t('sek.OknoWystawieniaNaGielde.splitOpis', { procent: splitPercent })}</p>
        </>
      ) : (
        <>
          <Slider
            label={t('app.marketSellPrice')}
            text={shortMoney(price, 'PLN')}
            {...listingLimits.price}
            value={price}
            onChange={(value) => change({ price: value })}
          />
          <p className="flex flex-wrap justify-between gap-x-4 text-sm text-muted">
            <span>{t('sek.OknoWystawieniaNaGielde.rozliczenieEscrow7Dni')}</span>
            <span>{t('sek.OknoWystawieniaNaGielde.prowizjaSystemu20')}</span>
          </p>
          <p className="font-semibold">
            {t('sek.OknoWystawieniaNaGielde.twojZyskNetto')}{' '}
            <span className="num">{formatMoney(price * sellersShare)}</span>
          </p>
        </>
      )}
      <p className="text-sm text-muted">
        {t('sek.OknoWystawieniaNaGielde.oplata', { kwota: marketRules.LISTING_FEE })}
        {!isSplit && ' '}
        {!isSplit &&
          t('sek.OknoWystawieniaNaGielde.poOplacie', {
            kwota: formatMoney(price * sellersShare - marketRules.LISTING_FEE, ''),
          })}
      </p>
    </Dialog>
  )
}

interface SliderProps {
  label: string
  text: string
  min: number
  max: number
  step: number
  value: number
  onChange: (value: number) => void
}

function Slider({ label, text, onChange, ...range }: SliderProps) {
  return (
    <label className="flex flex-col gap-1.5 text-sm font-medium text-soft">
      <span className="flex justify-between gap-3">
        {label}
        <strong className="num text-text">{text}</strong>
      </span>
      <input
        type="range"
        className="w-full touch:h-11"
        {...range}
        onChange={({ target }) => onChange(Number(target.value))}
      />
    </label>
  )
}
