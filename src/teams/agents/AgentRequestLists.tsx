import type { WniosekAgenta } from '@/core/records/agentRequest'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { firstClickOnly } from '@/ui/firstClickOnly'
import { Loading } from '@/ui/Loading'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { czasWniosku } from './czasWniosku'
import { ZnacznikStanuWniosku } from './ZnacznikStanuWniosku'

interface Shared {
  officeName: (orgId: string) => string
  isBusy: boolean
}

const decisionsShown = 10
const longestReason = 300

export const nazwaOsoby = ({ imie, nazwisko }: WniosekAgenta) => `${imie} ${nazwisko}`.trim()

interface DecisionProps {
  isBusy: boolean
  onApprove: (request: WniosekAgenta) => Promise<void>
  onReject: (request: WniosekAgenta, reason: string) => Promise<void>
}

interface WaitingProps extends Shared, DecisionProps {
  /** Null while they are asked for. */
  requests: readonly WniosekAgenta[] | null
}

export function WnioskiDoDecyzji({ requests, officeName, ...decision }: WaitingProps) {
  const { t } = useText('agenciStruktury')

  return (
    <section>
      <h3 className="mb-1 font-medium">{t('doZatwierdzenia', { n: requests?.length ?? 0 })}</h3>
      {!requests && <Loading text={t('wczytuje')} />}
      {requests?.length === 0 && <p className="text-sm text-muted">{t('brakZgloszen')}</p>}
      <ul className="divide-y" {...firstClickOnly}>
        {requests?.map((request) => (
          <li key={request.id} className="flex flex-wrap items-center gap-x-4 gap-y-2 py-3">
            <div className="min-w-0 flex-1 basis-60">
              <p className="font-medium">{nazwaOsoby(request)}</p>
              <p className="caption wrap-anywhere">{request.email}</p>
              <p className="caption">
                {t('zglosil', {
                  biuro: officeName(request.orgId),
                  kto: request.zglosil,
                  kiedy: czasWniosku(request.kiedy),
                })}
                {request.zRekrutacji && ` · ${t('zRekrutacji')}`}
              </p>
            </div>
            <Decision {...decision} request={request} />
          </li>
        ))}
      </ul>
    </section>
  )
}

/** The typed reason goes with its request, so one that could not be sent stays. */
function Decision({ request, isBusy, onApprove, onReject }: DecisionProps & { request: WniosekAgenta }) {
  const { t } = useText('agenciStruktury')
  const [reason, setReason] = useDraft<string | null>(null, request.id, null, { mayGo: (text) => !text?.trim() })

  return reason !== null ? (
    <div className="flex flex-1 basis-72 flex-wrap items-center gap-2">
      <div className="min-w-0 flex-1 basis-60">
        <PoleTekstowe
          podpowiedz={t('powodPodp')}
          maxLength={longestReason}
          value={reason}
          disabled={isBusy}
          onChange={setReason}
        />
      </div>
      <Button saves variant="danger" disabled={isBusy} onClick={() => onReject(request, reason)}>
        {t('odrzucPotwierdz')}
      </Button>
      <Button disabled={isBusy} onClick={() => setReason(null)}>
        {t('anuluj')}
      </Button>
    </div>
  ) : (
    <div className="flex gap-2">
      <Button variant="primary" disabled={isBusy} onClick={() => onApprove(request)}>
        {t('zatwierdz')}
      </Button>
      <Button disabled={isBusy} onClick={() => setReason('')}>
        {t('odrzuc')}
      </Button>
    </div>
  )
}

interface DecidedProps extends Shared {
  requests: readonly WniosekAgenta[]
  onInviteAgain: (request: WniosekAgenta) => Promise<void>
}

export function DecyzjeOAgentach({ requests, officeName, isBusy, onInviteAgain }: DecidedProps) {
  const { t } = useText('agenciStruktury')
  const { t: full } = useText()
  if (requests.length === 0) return null
  return (
    <section>
      <h3 className="mb-1 font-medium">{t('ostatnieDecyzje')}</h3>
      <ul className="divide-y">
        {requests.slice(0, decisionsShown).map((request) => (
          <li key={request.id} className="flex flex-wrap items-center gap-x-3 gap-y-1 py-2.5">
            <ZnacznikStanuWniosku stan={request.stan} />
            <span className="font-medium">{nazwaOsoby(request)}</span>
            <span className="caption min-w-0 flex-1 basis-60 wrap-anywhere">
              {[request.email, officeName(request.orgId), czasWniosku(request.decyzja?.kiedy)].join(' · ')}
            </span>
            {request.stan === 'zatwierdzony' && request.zaproszenie && request.zaproszenie.stan !== 'wyslane' && (
              <Button size="sm" disabled={isBusy} onClick={() => onInviteAgain(request)}>
                {request.zaproszenie.stan === 'blad'
                  ? t('wyslijPonownie')
                  : full('sek.PanelRekrutacja.wyslijZaproszeniePonownie')}
              </Button>
            )}
          </li>
        ))}
      </ul>
    </section>
  )
}
