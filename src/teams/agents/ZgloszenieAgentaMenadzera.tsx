import { Network, UserRoundPlus } from 'lucide-react'
import { type SubmitEvent, useState } from 'react'
import { getImposedAgentAdding, getStructureName } from '@/core/people/structurePolicy'
import type { Organization } from '@/core/records/organization'
import type { ActionReport } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Loading } from '@/ui/Loading'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { structureFailure, wywolajAgenciStruktury } from '../structureCalls'
import { nazwaOsoby } from './AgentRequestLists'
import { czasWniosku } from './czasWniosku'
import { FormularzOsobyAgenta, pustaOsobaAgenta } from './FormularzOsobyAgenta'
import { useWnioskiAgentow, type WnioskiAgentow } from './useWnioskiAgentow'
import { ZnacznikStanuWniosku } from './ZnacznikStanuWniosku'

interface Props {
  orgData: Organization | null
  orgId: string
  user: { strukturaId?: string | null }
}

const requestsShown = 30

/** Where the structure has taken the adding of agents to itself, a manager asks its director or is told to. */
export function ZgloszenieAgentaMenadzera({ orgData, orgId, user }: Props) {
  const { t } = useText('agenciStruktury')
  const strukturaId = orgData?.politykaStruktury?.strukturaId ?? ''
  const nazwa = getStructureName(orgData)
  const isDirector = strukturaId !== '' && user.strukturaId === strukturaId
  const mayAsk = getImposedAgentAdding(orgData) === 'zatwierdza' && !isDirector
  const requests = useWnioskiAgentow(strukturaId, mayAsk)

  if (!mayAsk) {
    return (
      <Card icon={Network} title={isDirector ? t('dyrektorTytul') : t('tylkoDyrektorTytul')}>
        <p className="text-soft">{isDirector ? t('dyrektorOpis', { nazwa }) : t('tylkoDyrektorOpis', { nazwa })}</p>
      </Card>
    )
  }
  return (
    <Card icon={UserRoundPlus} title={t('zglosTytul')} text={t('zglosOpis', { nazwa })}>
      <div className="flex flex-col gap-5">
        <RequestForm strukturaId={strukturaId} orgId={orgId} onSent={requests.odswiez} />
        <OfficeRequests {...requests} />
      </div>
    </Card>
  )
}

function RequestForm({ strukturaId, orgId, onSent }: { strukturaId: string; orgId: string; onSent: () => void }) {
  const { t } = useText('agenciStruktury')
  const [person, setPerson] = useDraft(null, '', pustaOsobaAgenta)
  const [report, setReport] = useState<ActionReport | null>(null)
  const [isBusy, run] = useBusy()

  async function send() {
    setReport(null)
    try {
      await wywolajAgenciStruktury('dodajAgenta', strukturaId, { ...person, orgId })
      setReport({ type: 'success', message: t('zgloszono') })
      setPerson(pustaOsobaAgenta)
      onSent()
    } catch (error) {
      setReport({ type: 'error', message: structureFailure(error) })
    }
  }

  function submit(event: SubmitEvent) {
    event.preventDefault()
    void run(send)
  }

  return (
    <form autoComplete="off" className="flex flex-col gap-4" onSubmit={submit}>
      <FormularzOsobyAgenta value={person} onChange={setPerson} disabled={isBusy} />
      <Button type="submit" variant="primary" size="lg" className="self-start narrow:w-full" busy={isBusy}>
        {t('wyslijDoZatwierdzenia')}
      </Button>
      {report && <Banner tone={report.type === 'error' ? 'danger' : 'success'}>{report.message}</Banner>}
    </form>
  )
}

function OfficeRequests({ wnioski, blad }: WnioskiAgentow) {
  const { t } = useText('agenciStruktury')
  return (
    <section>
      <h3 className="mb-1 font-medium">{t('twojeZgloszenia')}</h3>
      {!wnioski && <Loading text={t('wczytuje')} />}
      {wnioski?.length === 0 && !blad && <p className="text-sm text-muted">{t('brakTwoichZgloszen')}</p>}
      {blad && <Banner tone="danger">{blad}</Banner>}
      <ul className="divide-y">
        {wnioski?.slice(0, requestsShown).map((request) => (
          <li key={request.id} className="flex flex-wrap items-center gap-x-3 gap-y-1 py-2.5">
            <ZnacznikStanuWniosku stan={request.stan} />
            <span className="font-medium">{nazwaOsoby(request)}</span>
            <span className="caption min-w-0 flex-1 basis-60 wrap-anywhere">
              {request.email} · {czasWniosku(request.kiedy)}
              {request.stan === 'odrzucony' && request.decyzja?.powod && (
                <span className="block">{t('powod', { p: request.decyzja.powod })}</span>
              )}
            </span>
          </li>
        ))}
      </ul>
    </section>
  )
}
