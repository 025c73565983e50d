/*
 * Shows the dialog in which an event is described and the benefits of each policy appear below at
 * once. The draft `said` is turned into `event`, and together with the loaded terms and the
 * options per policy it goes through `policzSwiadczenia` on each render, so the results are never
 * stored and can't lag behind the form. Two actions write to the database: saving which product a
 * policy has, and adding the event to the portfolio. Both report success or failure in a toast.
 */
import { HeartPulse } from 'lucide-react'
import { useState } from 'react'
import { shortMoney } from '@/core/amounts/formatAmounts'
import { polisyKlienta } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { OwuPolisy } from '@/core/records/policy'
import type { Adviser, Author } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import { failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { stanyPolisyWykrywacza, szacunekWykrywacza } from '@/terms/detectorWording'
import {
  type OpcjePolisy,
  policzSwiadczenia,
  sumaWynikowWykrywacza,
  type WynikPolisyWykrywacza,
} from '@/terms/detector/policzSwiadczenia'
import { setAiToast } from '@/ui/aiToast'
import { Dialog } from '@/ui/Dialog'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { EventFields } from './EventFields'
import { nowyOpisZdarzenia, zdarzenieZOpisu } from './eventForm'
import { type Dopisane, dopiszZdarzenieDoPortfela, zapiszProduktPolisy } from './portfolioEntries'
import { tekstWniosku } from './tekstWniosku'
import { usePolicyTerms } from './usePolicyTerms'
import { WynikPolisy } from './WynikPolisy'

interface Props {
  /** Live: it shows what is written here. */
  lead: Lead
  author: Author
  /** He is reminded to report it. */
  adviser: Adviser
  onClose: () => void
}

/** After an event in a client's life: what each of his policies pays, and the way to claim it. */
export function OknoWykrywacza({ lead, author, adviser, onClose }: Props) {
  const { t } = useText('szkody.wykrywacz')
  // `mayGo` looks only at the description, so kinds or a date chosen without any text make no
  // difference to it.
  const [said, setSaid, draft] = useDraft(null, lead.id, () => nowyOpisZdarzenia(lead), {
    mayGo: ({ opis }) => !opis.trim(),
  })
  // Keyed by `klucz` of the policy. A policy has no entry until its options are changed, and
  // `results` then passes an empty object.
  const [options, setOptions] = useState<Partial<Record<string, OpcjePolisy>>>({})
  // What was added from this window, so that a result can show its entry. It lives in component
  // state and is gone once the dialog is unmounted.
  const [added, setAdded] = useState<Partial<Record<string, Dopisane>>>({})
  // One flag for all policies: while one entry is being written, adding is locked on every result.
  const [isAdding, setAdding] = useState(false)
  const { parametry, hasFailed, retry } = usePolicyTerms(lead)
  const event = zdarzenieZOpisu(said)
  // Two people may be hurt at once, and one of them twice.
  const addedKey = ({ polisa }: WynikPolisyWykrywacza) => [polisa.klucz, event.osoba, event.data].join('|')

  // Answers with true or false instead of throwing, so the result that asked can tell whether its
  // product was saved. The policy is addressed by its `idx`.
  async function saveProduct(result: WynikPolisyWykrywacza, patch: OwuPolisy): Promise<boolean> {
    try {
      await zapiszProduktPolisy(db, lead, result.polisa.idx, patch)
      setAiToast({ type: 'success', message: t('produktZapisany') })
      return true
    } catch (error) {
      console.error('[wykrywacz] produkt', error)
      setAiToast({ type: 'error', message: failureText(error, t('bladZapisu')) })
      return false
    }
  }

  // After a failure nothing is put into `added`, so the result still counts as not added and can
  // be tried again.
  async function addToPortfolio(result: WynikPolisyWykrywacza) {
    setAdding(true)
    try {
      const entry = await dopiszZdarzenieDoPortfela(db, { author, adviser }, lead, event, result)
      // Updates from the latest map, since the one from the render of the click may be outdated
      // after the wait. The key still comes from the event as it was at the click, so an edit made
      // meanwhile isn't marked as added.
      setAdded((old) => ({ ...old, [addedKey(result)]: entry }))
      setAiToast({ type: 'success', message: t('dopisano') })
    } catch (error) {
      console.error('[wykrywacz] Portfel', error)
      setAiToast({ type: 'error', message: failureText(error, t('bladZapisu')) })
    }
    // Reached after success and failure alike, because the catch block doesn't rethrow. Otherwise
    // one failed write would leave adding locked.
    setAdding(false)
  }

  // The order of the checks matters. Without a kind there is nothing to compute, so a failed load
  // isn't mentioned yet; and the failure comes before the missing terms, or it would show as
  // endless loading.
  function results() {
    if (event.rodzaje.length === 0) return <p className="text-muted">{t('wybierz')}</p>
    if (hasFailed) return <LoadFailed onRetry={retry} />
    if (!parametry) return <Loading text={t('wczytuje')} />
    // The options go in here too, so a change to one policy also moves the total above the list.
    const found = policzSwiadczenia(lead, event, parametry, options)
    return (
      <>
        <Total found={found} />
        {found.map((result) => {
          // Identifies the policy only, as the options belong to it whatever the event is.
          // `addedKey` also takes the person and the day, so changing either one offers adding
          // again. Adding is locked for a day after today in Warsaw; an empty day compares as
          // smaller and doesn't lock.
          const key = result.polisa.klucz
          return (
            <WynikPolisy
              key={key}
              wynik={result}
              opcje={options[key] ?? {}}
              onOpcje={(changed) => setOptions({ ...options, [key]: changed })}
              tekst={tekstWniosku(lead, event, result)}
              dopisane={added[addedKey(result)]}
              isLocked={isAdding || event.data > warsawToday()}
              onDopisz={() => addToPortfolio(result)}
              onProdukt={(patch) => saveProduct(result, patch)}
            />
          )
        })}
      </>
    )
  }

  return (
    <Dialog
      size="lg"
      icon={HeartPulse}
      title={t('tytul')}
      subtitle={`${lead.name || lead.companyName} · ${t('polisLiczba', { n: polisyKlienta(lead).length })}`}
      draft={draft}
      onClose={onClose}
    >
      <EventFields lead={lead} event={said} onChange={setSaid} />
      {results()}
    </Dialog>
  )
}

function Total({ found }: { found: readonly WynikPolisyWykrywacza[] }) {
  const { t } = useText()
  const { min, max, nieznane } = sumaWynikowWykrywacza(found)
  // A sum of 0 is shown only when no amount is unknown. With 0 and unknown parts the text says
  // that the amount isn't known; with 5,000 and unknown parts it shows 5,000 and a note that more
  // may come.
  const isKnown = max > 0 || !nieznane
  // Matters only when no policy has the state `ok`: one unread policy is then enough for the
  // general text, and otherwise the state of the first policy is named.
  const isUnread = found.some(({ stan }) => stan === 'niezweryfikowane' || stan === 'brak_produktu')
  const amount =
    min === max ? shortMoney(max) : t('szkody.wykrywacz.odDo', { od: shortMoney(min), do: shortMoney(max) })
  return (
    <section className="rounded-md bg-fill p-4" aria-live="polite">
      <h3 className="caption">{t('szkody.wykrywacz.razem')}</h3>
      {found.some(({ stan }) => stan === 'ok') ? (
        <p>
          <span className="figure">{isKnown ? amount : t('szkody.wykrywacz.kwotaNieznana')}</span>{' '}
          {isKnown && nieznane && <span className="text-sm text-muted">{t('szkody.wykrywacz.plusNieznane')}</span>}
        </p>
      ) : (
        <p>{t(isUnread ? 'szkody.wykrywacz.brakKwot' : stanyPolisyWykrywacza[found[0].stan])}</p>
      )}
      <p className="caption mt-1">{t(szacunekWykrywacza)}</p>
    </section>
  )
}
