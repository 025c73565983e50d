import { RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { formatMoney } from '@/core/amounts/formatAmounts'
import type { PoolLevel, StanPuli, StronaDziennika, WpisPuli } from '@/core/records/exchange'
import type { ActionReport } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { saveFile } from '@/platform/saveFile'
import { Banner } from '@/ui/Banner'
import { IconButton } from '@/ui/IconButton'
import { Loading } from '@/ui/Loading'
import { LoadFailed } from '@/ui/LoadFailed'
import { PageSection } from '@/ui/PageSection'
import { useLatest } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { BonusForm } from './BonusForm'
import { type Przydzial, sumaPrzydzialow } from './bonusAmounts'
import { orderMoney } from './orderMoney'
import { PoolLedger } from './PoolLedger'
import { wywolajRozliczenia } from './settlements'

interface Props {
  poziom: PoolLevel
  id: string
  requestConfirm: RequestConfirm
}

const messageMs = 6000
const byteOrderMark = '\uFEFF'

/** The bonus money of an office or a structure: who has how much, and the ledger. */
export function PanelPuliGieldy({ poziom, id, requestConfirm }: Props) {
  const { t } = useText('rozl')
  const latest = useLatest()
  const [stan, setStan] = useState<StanPuli | null>(null)
  const [wpisy, setWpisy] = useState<readonly WpisPuli[]>([])
  const [nastepne, setNastepne] = useState<string | null>(null)
  const [isLoading, setIsLoading] = useState(true)
  const [isBusy, setIsBusy] = useState(false)
  const [message, show] = useMessage()

  const [round, setRound] = useState(0)

  useEffect(() => {
    const place = { poziom, id }
    const both = Promise.all([
      wywolajRozliczenia<StanPuli>('stanPuli', place),
      wywolajRozliczenia<StronaDziennika>('dziennikPuli', place),
    ])
    latest(both)
      .then(
        ([state, page]) => {
          setStan(state)
          setWpisy(page.wpisy ?? [])
          setNastepne(page.nastepne ?? null)
        },
        (error: unknown) => show({ type: 'error', message: errorMessage(error) }),
      )
      .finally(() => setIsLoading(false))
  }, [poziom, id, round, latest, show])

  function load() {
    setIsLoading(true)
    setRound((last) => last + 1)
  }

  /** Tells whether it succeeded. */
  async function run(action: () => Promise<string | void>): Promise<boolean> {
    setIsBusy(true)
    try {
      const done = await action()
      if (done) show({ type: 'success', message: done })
      return true
    } catch (error) {
      show({ type: 'error', message: errorMessage(error) })
      return false
    } finally {
      setIsBusy(false)
    }
  }

  async function shareOut(przydzialy: Przydzial[], opis: string): Promise<boolean> {
    const kwota = formatMoney(sumaPrzydzialow(przydzialy), 'zł')
    const question = t('potwierdzRozdzial', { kwota, liczba: przydzialy.length })
    if (!(await isConfirmed(requestConfirm, question))) return false
    const isDone = await run(async () => {
      await orderMoney('rozdziel', { poziom, id, opis: opis.trim(), przydzialy })
      return t('rozdzielono')
    })
    if (isDone) load()
    return isDone
  }

  async function takeBack({ id: wpisId, odbiorca = '' }: WpisPuli) {
    if (!(await isConfirmed(requestConfirm, t('potwierdzCofniecie', { osoba: odbiorca })))) return
    const isDone = await run(async () => {
      const { cofnieto } = await wywolajRozliczenia<{ cofnieto: number }>('cofnij', { wpisId })
      return t('cofnieto', { kwota: formatMoney(cofnieto, 'zł') })
    })
    if (isDone) load()
  }

  async function exportRange(od: string, to: string) {
    await run(async () => {
      const { csv } = await wywolajRozliczenia<{ csv: string }>('eksportPremii', { poziom, id, od, do: to })
      saveFile(`premie_${id}_${od}_${to}.csv`, byteOrderMark + csv, 'text/csv;charset=utf-8')
    })
  }

  async function showMore() {
    await run(async () => {
      const page = await wywolajRozliczenia<StronaDziennika>('dziennikPuli', { poziom, id, po: nastepne })
      setWpisy((old) => [...old, ...page.wpisy])
      setNastepne(page.nastepne ?? null)
    })
  }

  if (!stan) {
    return isLoading ? <Loading text={t('ladowanie')} /> : <LoadFailed text={message?.message} onRetry={load} />
  }
  return (
    <PageSection
      title={[t('tytul'), stan.nazwa].filter(Boolean).join(': ')}
      text={t(poziom === 'biuro' ? 'opisBiuroPuli' : 'opisStrukturaPuli')}
      actions={
        <>
          <p className="text-right">
            <span className="caption block">{t('saldoPuli')}</span>
            <strong className="num text-md">{formatMoney(stan.saldo, 'zł')}</strong>
          </p>
          <IconButton label={t('odswiez')} icon={RefreshCw} busy={isLoading} onClick={load} />
        </>
      }
    >
      <div className="flex flex-col gap-3">
        {message && <Banner tone={message.type === 'error' ? 'danger' : 'success'}>{message.message}</Banner>}
        <BonusForm
          stan={stan}
          showsOffices={poziom === 'struktura'}
          isBusy={isBusy}
          onShareOut={shareOut}
          show={show}
        />
        <PoolLedger
          wpisy={wpisy}
          hasMore={nastepne !== null}
          isBusy={isBusy}
          onMore={showMore}
          onTakeBack={takeBack}
          onExport={exportRange}
        />
      </div>
    </PageSection>
  )
}

/** A message that goes by itself. */
function useMessage(): [ActionReport | null, (message: ActionReport) => void] {
  const [message, setMessage] = useState<ActionReport | null>(null)
  useEffect(() => {
    if (!message) return
    const timer = setTimeout(() => setMessage(null), messageMs)
    return () => clearTimeout(timer)
  }, [message])
  return [message, setMessage]
}
