/*
 * Renders one benefit of a policy as a list item, from its name and state down to the quotes that
 * back it. `PozycjaWykrywacza` hands the parts of the position to small components, and `TableRow`
 * uses the same ones for amounts and quotes, so both look alike at each level. Nothing is
 * calculated here: the amounts, formulas and notes arrive finished, and a null means that a part
 * is unknown or left out.
 */
import { TriangleAlert } from 'lucide-react'
import { shortMoney } from '@/core/amounts/formatAmounts'
import { etykietaSwiadczenia, type StanSwiadczenia, stanySwiadczen, uwagiWykrywacza } from '@/terms/detectorWording'
import type { Kwota } from '@/terms/detector/amounts'
import type { CytatOwu, PozycjaSwiadczenia, WierszSwiadczenia, WzorSwiadczenia } from '@/terms/detector/position'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'

/**
 * Covers the full set of states by its type, so a new state doesn't compile until it has a tone
 * here.
 */
const klasyStanuPozycji: Readonly<Record<StanSwiadczenia, Tone>> = {
  nalezne: 'success',
  jesli_wykupiona: 'info',
  do_sprawdzenia: 'warning',
  karencja: 'neutral',
  ponizej_progu: 'neutral',
  wylaczone: 'danger',
  niewykupione: 'outline',
  z_polisy: 'teal',
}

/** One benefit with its amount, how that came about, and the words of the terms. */
export function PozycjaWykrywacza({ pozycja }: { pozycja: PozycjaSwiadczenia }) {
  const { t } = useText()
  // The state also governs the amount: `wylaczone` hides it together with the formula, and
  // `niewykupione` shows both muted. Table rows are keyed by `nazwa` and notes by `uwaga`, so
  // neither may repeat within one position.
  const { kod, stan, kwota, wzor, zrodlo, tabela, uwagi, cytaty } = pozycja
  return (
    <li className="py-3">
      <div className="flex items-start justify-between gap-3">
        <div className="min-w-0">
          <p className="font-medium">{t(etykietaSwiadczenia(kod))}</p>
          {zrodlo && <p className="caption">{zrodlo}</p>}
          <Badge wraps tone={klasyStanuPozycji[stan]}>
            {t(stanySwiadczen[stan])}
          </Badge>
        </div>
        {stan !== 'wylaczone' && (
          <div className={classes('text-right', stan === 'niewykupione' && 'text-muted')}>
            <KwotaSwiadczenia kwota={kwota} />
            <Wzor wzor={wzor} />
          </div>
        )}
      </div>
      {tabela.map((row) => (
        <TableRow key={row.nazwa} row={row} />
      ))}
      {uwagi.map(({ uwaga, zmienne }) => (
        <p key={uwaga} className="mt-1.5 flex gap-1.5 text-sm text-soft">
          <TriangleAlert size={14} className="mt-0.75 text-warning-text" />
          {t(uwagiWykrywacza[uwaga], zmienne)}
        </p>
      ))}
      <CytatyOwu lista={cytaty} />
    </li>
  )
}

/**
 * The upper bound decides whether there is an amount at all.
 */
export function KwotaSwiadczenia({ kwota: { min, max } }: { kwota: Kwota }) {
  const { t } = useText('szkody.wykrywacz')
  if (max === null) return <span className="text-sm text-muted">{t('kwotaNieznana')}</span>
  // A missing lower bound shows the upper one alone. 1,000 and 3,000 give a range, 3,000 twice
  // gives one amount, and a lower bound of 0 still counts as a bound.
  const amount = min === null || min === max ? shortMoney(max) : t('odDo', { od: shortMoney(min), do: shortMoney(max) })
  return <span className="num font-semibold">{amount}</span>
}

function Wzor({ wzor }: { wzor: WzorSwiadczenia | null }) {
  const { t } = useText('szkody.wykrywacz')
  if (!wzor) return null
  // Tests for the field and not its value, so 0 percent still takes this branch. After it,
  // TypeScript knows that the formula is the one with days and rates.
  if ('procent' in wzor) {
    return <p className="caption num">{t('wzorProcent', { procent: wzor.procent, suma: shortMoney(wzor.suma) })}</p>
  }
  const { dni, stawkaMin, stawkaMax } = wzor
  // Without an upper rate there is nothing to multiply the days by, so no formula is shown.
  if (stawkaMax === null) return null
  // Equal rates are printed once; 100 and 200 are joined with a slash.
  const rates = stawkaMin === stawkaMax ? [stawkaMax] : [stawkaMin, stawkaMax]
  return (
    <p className="caption num">{t('wzorDni', { dni, stawka: rates.map((rate) => shortMoney(rate)).join(' / ') })}</p>
  )
}

/**
 * The comparisons with null let 0% through, and a range needs both of its ends. An unknown amount
 * is left out here, where `KwotaSwiadczenia` would print the text for it.
 */
function TableRow({ row: { nazwa, procent, procentOd, procentDo, kwota, cytat } }: { row: WierszSwiadczenia }) {
  return (
    <div className="mt-1.5 text-sm">
      {nazwa}
      {procent !== null && ` · ${procent}%`}
      {procentOd !== null && procentDo !== null && ` · ${procentOd}–${procentDo}%`}
      {kwota.max !== null && (
        <>
          {' · '}
          <KwotaSwiadczenia kwota={kwota} />
        </>
      )}
      <CytatyOwu lista={cytat ? [cytat] : []} />
    </div>
  )
}

/**
 * An empty list renders nothing, so callers needn't check. The key joins page and quote, which
 * keeps the same words from two pages apart. The page is a link when there is one, else bold text,
 * and without a page the quote stands alone.
 */
export function CytatyOwu({ lista }: { lista: readonly CytatOwu[] }) {
  const { t } = useText('szkody')
  return lista.map(({ cytat, strona, link }) => (
    <p key={`${strona} ${cytat}`} className="mt-1 text-sm wrap-anywhere text-muted">
      <span className="italic">{cytat}</span>{' '}
      {strona &&
        (link ? (
          <a href={link} target="_blank" rel="noreferrer" className="link">
            {t('strona', { n: strona })}
          </a>
        ) : (
          <b>{t('strona', { n: strona })}</b>
        ))}
    </p>
  ))
}
