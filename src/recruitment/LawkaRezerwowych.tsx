import { Armchair } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import { dataPl } from '@/core/time/formatDates'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { askRecruitment } from './recruitmentCalls'

interface Props {
  /** Those who agreed to be asked again. */
  candidates: readonly Stored<Kandydat>[]
  offers: readonly Stored<OfertaPracy>[]
  onOpen: (candidateId: string) => void
}

/** Good people for whom there was no place. */
export function LawkaRezerwowych({ candidates, offers, onOpen }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  if (candidates.length === 0) {
    return (
      <Card>
        <EmptyState icon={Armchair} title={t('lawkaJestPusta')} text={t('trafiajaTuOdrzuceniKandydaciKtorzyZgodzi')} />
      </Card>
    )
  }
  return (
    <div className="flex flex-col gap-3">
      <p className="text-sm text-muted">{t('kandydaciZeZgodaNaPrzyszleRekrutacje')}</p>
      <ul className="flex flex-col gap-3">
        <InPortions items={candidates}>
          {(candidate) => (
            <li key={candidate.id}>
              <BenchCard
                candidate={candidate}
                offers={offers.filter(({ aktywna }) => aktywna)}
                onOpen={() => onOpen(candidate.id)}
              />
            </li>
          )}
        </InPortions>
      </ul>
    </div>
  )
}

interface BenchProps {
  candidate: Stored<Kandydat>
  offers: readonly Stored<OfertaPracy>[]
  onOpen: () => void
}

function BenchCard({ candidate, offers, onOpen }: BenchProps) {
  const { t } = useText('sek.PanelRekrutacja')
  const { id: kandydatId, imie, nazwisko, email, oferta, lawka, usunacPo } = candidate
  const [chosen, setChosen] = useState('')
  const [isRunning, setRunning] = useState(false)
  const offerId = offers.some(({ id }) => id === chosen) ? chosen : (offers[0]?.id ?? '')
  const invited = lawka?.zaproszono && { d: dataPl(lawka.zaproszono), o: lawka.oferta }
  const facts = [
    oferta?.tytul,
    lawka && t('naLawceOd', { d: dataPl(lawka.od) }),
    usunacPo && t('usuniemy', { d: dataPl(usunacPo) }),
    invited && (invited.o ? t('zaproszenieDo', invited) : t('zaproszenie2', { d: invited.d })),
  ]

  async function act(body: { akcja: string; ofertaId?: string }, question: string, done: string) {
    if (!confirm(question)) return
    setRunning(true)
    const { fault } = await askRecruitment({ ...body, kandydatId }, t('nieUdaloSie'))
    setAiToast(fault ? { type: 'error', message: fault } : { type: 'success', message: done })
    setRunning(false)
  }

  return (
    <Card className="flex flex-wrap items-center gap-3">
      <button type="button" onClick={onOpen} className="min-w-0 flex-1 basis-64 text-left">
        <strong className="block font-semibold">{`${imie} ${nazwisko}`}</strong>
        <span className="text-sm text-muted">{facts.filter(Boolean).join(' · ')}</span>
      </button>
      {email && offers.length > 0 ? (
        <>
          <Select
            size="md"
            className="w-56"
            label={t('oferta')}
            options={offers.map(({ id, tytul }) => ({ value: id, label: tytul || t('oferta') }))}
            value={offerId}
            onChange={setChosen}
          />
          <Button
            disabled={isRunning}
            onClick={() =>
              act(
                { akcja: 'lawka_zapros', ofertaId: offerId },
                t('wyslacEMailZZaproszeniemDo', { a: imie }),
                t('zaproszenieWyslane'),
              )
            }
          >
            {t('zapros')}
          </Button>
        </>
      ) : (
        <span className="text-sm text-muted">{t(email ? 'brakAktywnejOferty' : 'brakEMaila')}</span>
      )}
      <Button
        variant="ghost"
        disabled={isRunning}
        onClick={() => act({ akcja: 'lawka_usun' }, t('zdjacZLawki', { a: imie, b: nazwisko }), t('zdjetyZLawki'))}
      >
        {t('zdejmijZLawki')}
      </Button>
    </Card>
  )
}
