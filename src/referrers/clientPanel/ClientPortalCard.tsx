/*
 * Shows the state of a client's portal on his card and lets the agent act on it. One reading of
 * the state feeds the header, with its status and counters, and the body, with its buttons,
 * requests and policies. Actions in the body go through one wrapper that allows a single step at a
 * time, shows a failure and reads the state again. Steps that change something also reload after
 * success, so the header and the lists follow the server's answer and not a local guess. The two
 * previews only fill local state, which opens a dialog.
 */
import { MonitorSmartphone, RefreshCw } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { shortMoney } from '@/core/amounts/formatAmounts'
import type { Lead } from '@/core/records/lead'
import type { PolisaZPanelu, ProsbaKlienta, StanPaneluKlienta, WidokPaneluKlienta } from '@/core/records/clientPanel'
import { hasMail, hasSms } from '@/core/settings'
import { formatDateDMY } from '@/core/time/formatDates'
import { errorMessage } from '@/core/texts/userError'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { IconButton } from '@/ui/IconButton'
import { Section } from '@/ui/Section'
import { Select } from '@/ui/Select'
import { Spinner } from '@/ui/Spinner'
import { textTones, type Tone } from '@/ui/tones'
import { useBusy } from '@/ui/useBusy'
import { useFailure } from '@/ui/useFailure'
import { useText } from '@/ui/useText'
import { callPanelKlientaAgent } from '../callServer'
import { ClientPortalPreview, periodOf } from './ClientPortalPreview'
import { clientRequestDetails, clientRequestStatuses, clientRequestTitle } from './clientRequests'
import { moveClientPolicyToPortfolio } from './moveClientPolicyToPortfolio'
import { usePanelAnswer } from './usePanelAnswer'

interface Props {
  lead: Lead
  requestConfirm: RequestConfirm
}

/**
 * Maps a status to the full key of its label and to its colour. The undefined in the type makes
 * the reader handle a status that is not listed.
 */
const statuses: Record<string, [labelKey: string, tone: Tone] | undefined> = {
  brak: ['panelKlienta.status.brak', 'neutral'],
  zaproszony: ['panelKlienta.status.zaproszony', 'warning'],
  aktywny: ['panelKlienta.status.aktywny', 'success'],
  wstrzymany: ['panelKlienta.status.wstrzymany', 'danger'],
}

/**
 * Taken from the hook's own return type, so Body keeps matching what the hook gives.
 */
type Portal = ReturnType<typeof usePanelAnswer<StanPaneluKlienta>>

/** The client's portal on his card: whether he has it, what he asks for there, and the policies that he has entered. */
export function ClientPortalCard({ lead, requestConfirm }: Props) {
  const { t } = useText('panelKlienta')
  const portal = usePanelAnswer<StanPaneluKlienta>({ akcja: 'stan', leadId: lead.id })
  const { answer: state, failure } = portal
  // Finished requests are left out of both the counter and the list. Until the state arrives both
  // lists are empty, so no badge shows.
  const requests = state?.prosby?.filter(({ status }) => status !== 'zalatwiona') ?? []
  const policies = state?.polisyWlasne ?? []

  return (
    <Section
      icon={MonitorSmartphone}
      title={
        <span className="min-w-0 py-1.5">
          {t('tytul')}
          <span className="caption flex flex-wrap items-center gap-x-2 gap-y-1 font-normal">
            <StatusLine state={state} hasFailed={Boolean(failure)} />
            {requests.length > 0 && <Badge tone="warning">{t('prosbyLicznik', { ile: requests.length })}</Badge>}
            {policies.length > 0 && <Badge tone="info">{t('polisyLicznik', { ile: policies.length })}</Badge>}
          </span>
        </span>
      }
      actions={<IconButton size="sm" label={t('odswiez')} icon={RefreshCw} onClick={portal.load} />}
    >
      <Body lead={lead} portal={portal} requests={requests} policies={policies} requestConfirm={requestConfirm} />
    </Section>
  )
}

/**
 * Draws the caption under the title: a spinner while waiting, an error when there is nothing to
 * show, otherwise the status with its dates.
 */
function StatusLine({ state, hasFailed }: { state: StanPaneluKlienta | null; hasFailed: boolean }) {
  const { t } = useText('panelKlienta')
  const { t: text } = useText()
  // A failure counts here only when there is no state. With a state at hand the status stays, and
  // Body shows the failure in a banner.
  if (!state) return hasFailed ? <span className={textTones.danger}>{t('status.blad')}</span> : <Spinner size={14} />
  // A client without dostep is treated as 'brak', the same default that Body uses for its buttons.
  const { status = 'brak', ostatnioAt, zaproszenieWygasa } = state.dostep ?? {}
  // An unlisted status is shown as 'brak' instead of breaking the card.
  const [labelKey, tone] = statuses[status] ?? ['panelKlienta.status.brak', 'neutral' as const]
  return (
    <span>
      <span className={textTones[tone]}>{text(labelKey)}</span>
      {ostatnioAt && ` · ${t('ostatnio', { data: formatDateDMY(ostatnioAt) })}`}
      {status === 'zaproszony' && zaproszenieWygasa && ` · ${t('linkDo', { data: formatDateDMY(zaproszenieWygasa) })}`}
    </span>
  )
}

/**
 * Gets the lists already filtered by the parent, so the counters in the header and the rows below
 * cannot disagree.
 */
interface BodyProps extends Props {
  portal: Portal
  requests: readonly ProsbaKlienta[]
  policies: readonly PolisaZPanelu[]
}

function Body({ lead, portal, requests, policies, requestConfirm }: BodyProps) {
  const { t } = useText('panelKlienta')
  const { answer: state, load } = portal
  const { id: leadId, name = '' } = lead
  // Holds the failure of a step, apart from portal.failure, which belongs to the reading; when
  // both are set, the banner shows this one.
  const [failure, setFailure] = useFailure(name)
  const [busy, run] = useBusy()
  // Holds the number and wording returned by the preview; a value here means that the dialog is
  // open.
  const [sms, setSms] = useState<{ telefon: string; sms: string } | null>(null)
  const [view, setView] = useState<WidokPaneluKlienta | null>(null)
  // Also 'brak' while the state is loading, which does no harm because the buttons wait for state.
  const status = state?.dostep?.status ?? 'brak'

  /** One step at a time; a failure leaves everything as it was and says why. */
  const act = (action: () => Promise<unknown>) =>
    run(async () => {
      // Clears the message of the step before, so that an old failure does not stand next to a new
      // success.
      setFailure('')
      await action().catch((error: unknown) => {
        setFailure(errorMessage(error))
        // A colleague may have changed it meanwhile.
        return load()
      })
    })
  // Sends one change for this client, then reloads. The leadId is spread in last, so a request
  // cannot override it. The toast comes after the server has agreed; without done, as for a change
  // of a request's status, the reload is the only sign of success.
  const send = (request: { akcja: string } & Record<string, unknown>, done?: string) =>
    act(async () => {
      await callPanelKlientaAgent({ ...request, leadId })
      if (done) setAiToast({ type: 'success', message: done })
      await load()
    })

  // Uses the same 'zapros' action as the real invitation, but with podglad set, and shows the
  // answer in a dialog. The request without podglad goes out when that dialog is submitted.
  const previewSms = () =>
    act(async () => setSms(await callPanelKlientaAgent({ akcja: 'zapros', podglad: true, leadId })))
  // Fetches the client's view from the server each time it is opened, and keeps it until the
  // preview is closed.
  const previewPortal = () =>
    act(async () => {
      const { widok } = await callPanelKlientaAgent<{ widok: WidokPaneluKlienta }>({ akcja: 'podglad', leadId })
      setView(widok)
    })
  // Asks before it enters act, so the card is not marked busy while the question is open; a
  // refusal sends nothing.
  async function suspend() {
    if (await isConfirmed(requestConfirm, t('wstrzymajPytanie'), 'danger')) {
      await send({ akcja: 'wstrzymaj' }, t('wstrzymano'))
    }
  }
  // Unlike the other changes this one is given the database and does not go through send. The
  // returned flag chooses the message: moved to the portfolio, or kept on the client's card.
  const movePolicy = (policy: PolisaZPanelu) =>
    act(async () => {
      const isInPortfolio = await moveClientPolicyToPortfolio(db, leadId, policy.id)
      setAiToast({ type: 'success', message: isInPortfolio ? t('przeniesiono') : t('przeniesionoNaKarte') })
      await load()
    })

  return (
    <div className="flex flex-col items-start gap-3 pb-3 text-sm">
      {state?.dostep?.numerZmieniony && <Banner tone="danger">{t('numerZmieniony')}</Banner>}
      {state && !state.maTelefon && <Banner tone="warning">{t('brakTelefonu')}</Banner>}
      {(failure || portal.failure) && <Banner tone="danger">{failure || portal.failure}</Banner>}
      {state && (
        <div className="flex flex-wrap gap-2">
          {status === 'wstrzymany' ? (
            <Button
              size="sm"
              variant="primary"
              disabled={busy}
              onClick={() => send({ akcja: 'wznow' }, t('wznowiono'))}
            >
              {t('wznow')}
            </Button>
          ) : (
            <Button
              size="sm"
              variant={status === 'brak' ? 'primary' : 'secondary'}
              disabled={busy || !state.maTelefon}
              onClick={previewSms}
            >
              {t(status === 'brak' ? 'zapros' : 'ponownie')}
            </Button>
          )}
          {status !== 'brak' && (
            <Button size="sm" disabled={busy} onClick={previewPortal}>
              {t('takWidzi')}
            </Button>
          )}
          {(status === 'zaproszony' || status === 'aktywny') && (
            <Button size="sm" variant="danger-quiet" disabled={busy} onClick={() => void suspend()}>
              {t('wstrzymaj')}
            </Button>
          )}
        </div>
      )}
      {requests.length > 0 && (
        <Part title={t('prosby')}>
          {requests.map((request) => (
            <RequestRow
              key={request.id}
              request={request}
              busy={busy}
              onStatus={(next) => send({ akcja: 'prosbaStatus', id: request.id, status: next, byl: request.status })}
            />
          ))}
          <li className="caption pt-2">
            <p>{t(!hasMail ? 'prosbyStatusBezPoczty' : hasSms ? 'prosbyStatusOpis' : 'prosbyStatusBezSms')}</p>
            <p className="mt-1">{t('prosbyOpis')}</p>
          </li>
        </Part>
      )}
      {policies.length > 0 && (
        <Part title={t('polisyKlienta')}>
          {policies.map((policy) => (
            <PolicyRow key={policy.id} policy={policy} busy={busy} onMove={() => movePolicy(policy)} />
          ))}
        </Part>
      )}

      {sms && (
        <Dialog
          size="sm"
          title={t('smsTytul')}
          subtitle={t('smsNumer', { numer: formatPhone(sms.telefon) })}
          onClose={() => setSms(null)}
          onSubmit={() => {
            // Closes the dialog before sending, so a failure appears in the card's banner and not
            // behind the dialog.
            setSms(null)
            void send({ akcja: 'zapros' }, t('wyslano'))
          }}
          submitLabel={t('wyslij')}
          needsConnection
        >
          <p className="rounded-lg bg-fill p-3 wrap-break-word whitespace-pre-wrap">{sms.sms}</p>
          <p className="text-sm text-muted">{t('smsOpis')}</p>
        </Dialog>
      )}
      {view && <ClientPortalPreview widok={view} onClose={() => setView(null)} />}
    </div>
  )
}

/**
 * Its children are placed straight into a ul, so callers pass li elements, as the rows and the
 * caption do.
 */
function Part({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="w-full">
      <h4 className="font-semibold">{title}</h4>
      <ul className="divide-y">{children}</ul>
    </section>
  )
}

interface RequestRowProps {
  request: ProsbaKlienta
  busy: boolean
  /**
   * Gets just the new status; the parent adds the request's id and, as byl, the status that the
   * row was showing.
   */
  onStatus: (status: string) => void
}

/**
 * Offers the full choice of statuses and a shortcut for finishing. After 'zalatwiona' is accepted
 * and the state reloaded, the row drops out, since the card filters that status.
 */
function RequestRow({ request, busy, onStatus }: RequestRowProps) {
  const { t } = useText('panelKlienta')
  const { t: text } = useText()
  const { termin, kiedy, prowadzi, status } = request
  // Takes the translator without the prefix, because the helpers in clientRequests are given the
  // general one.
  const details = clientRequestDetails(request, text)
  return (
    <li className="flex flex-col gap-1.5 py-2">
      <p>
        {[
          clientRequestTitle(request, text),
          termin && t('skrzynka.termin', { data: formatDateDMY(termin) }),
          formatDateDMY(kiedy),
        ]
          .filter(Boolean)
          .join(' · ')}
      </p>
      {details && <p className="text-muted wrap-break-word">{details}</p>}
      {prowadzi && <p className="caption">{t('skrzynka.prowadzi', { kto: prowadzi.imie })}</p>}
      <div className="flex flex-wrap items-center gap-2">
        <Select
          label={t('statusProsby')}
          size="md"
          className="w-44"
          options={clientRequestStatuses(text)}
          value={status}
          disabled={busy}
          onChange={(next) => next !== status && onStatus(next)}
        />
        <Button size="sm" variant="ghost" disabled={busy} onClick={() => onStatus('zalatwiona')}>
          {t('zalatwione')}
        </Button>
      </div>
    </li>
  )
}

interface PolicyRowProps {
  policy: PolisaZPanelu
  busy: boolean
  /**
   * The result is unknown because the row ignores it; failures are dealt with in act.
   */
  onMove: () => unknown
}

/**
 * Empty parts are dropped before joining, so a policy without a product reads 'company · number'
 * with no stray separator.
 */
function PolicyRow({ policy, busy, onMove }: PolicyRowProps) {
  const { t } = useText('panelKlienta')
  // Worked out ahead of the list so that the word for the premium is left out together with an
  // empty amount.
  const premium = shortMoney(policy.skladka)
  return (
    <li className="flex flex-wrap items-center gap-2 py-2">
      <div className="min-w-0 flex-1 basis-40">
        <p className="font-medium">{[policy.towarzystwo, policy.produkt, policy.numer].filter(Boolean).join(' · ')}</p>
        <p className="caption">
          {[
            periodOf(policy),
            shortMoney(policy.suma),
            premium && `${t('skladka')} ${premium}`,
            policy.osoby?.join(', '),
          ]
            .filter(Boolean)
            .join(' · ')}
        </p>
      </div>
      <Button size="sm" disabled={busy} onClick={onMove}>
        {t('doPortfela')}
      </Button>
    </li>
  )
}
