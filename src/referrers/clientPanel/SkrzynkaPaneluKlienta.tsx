import { Inbox as InboxIcon, RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { namesAmong, peopleToChoose } from '@/core/people/people'
import { czyMenadzerBiura } from '@/core/people/roles'
import { toLowerTrimmed } from '@/core/contact/emails'
import { cleanPhone, formatPhone } from '@/core/contact/phoneNumbers'
import type { ProsbaKlienta, StatusProsby } from '@/core/records/clientPanel'
import type { Coworker, SessionUser } from '@/core/records/user'
import { hasMail } from '@/core/settings'
import { formatDateDMY } from '@/core/time/formatDates'
import { errorMessage } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { useClientPanelAccess } from '@/platform/rolloutSwitches'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { ChipGroup } from '@/ui/ChipGroup'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import { firstClickOnly } from '@/ui/firstClickOnly'
import { IconButton } from '@/ui/IconButton'
import { InPortions } from '@/ui/InPortions'
import { Loading } from '@/ui/Loading'
import { Page } from '@/ui/Page'
import { Select } from '@/ui/Select'
import { Switch } from '@/ui/Switch'
import { Tabs } from '@/ui/Tabs'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { callPanelKlientaAgent } from '../callServer'
import { clientRequestDetails, clientRequestStatuses, clientRequestTitle } from './clientRequests'
import { usePanelAnswer } from './usePanelAnswer'
import { ZaproszeniaDoPanelu } from './ZaproszeniaDoPanelu'

interface Props {
  user: SessionUser
  userOrgId: string
  currentUserRole: string
  isSuperAdmin: boolean
  /** A manager who looks at her whole office comes from the count of its new requests. */
  isOfficeShown: boolean
  coworkers: readonly Coworker[]
  navigateToLead: (leadId: string) => void
  onPowrot?: () => void
  requestConfirm: RequestConfirm
}

interface Inbox {
  prosby?: ProsbaKlienta[]
}

type Filter = 'otwarte' | 'nowe' | 'wszystkie'

const filters: Record<Filter, (request: ProsbaKlienta) => boolean> = {
  otwarte: ({ status }) => status !== 'zalatwiona',
  nowe: ({ status }) => status === 'nowa',
  wszystkie: () => true,
}

/** What clients have asked for in their portal, and who is invited to it. */
export function SkrzynkaPaneluKlienta(props: Props) {
  const { user, userOrgId, currentUserRole, isSuperAdmin, isOfficeShown, onPowrot } = props
  const { t } = useText('panelKlienta')
  const { t: text } = useText()
  const access = useClientPanelAccess({ db, user, orgId: userOrgId, superAdmin: isSuperAdmin })
  const [tab, setTab] = useState<'sprawy' | 'zapros'>('sprawy')
  const [isWholeOffice, setIsWholeOffice] = useState(isOfficeShown && czyMenadzerBiura(currentUserRole, userOrgId))
  const inbox = usePanelAnswer<Inbox>(access ? { akcja: 'skrzynka', biuro: isWholeOffice } : null)
  const fresh = inbox.answer?.prosby?.filter(filters.nowe).length ?? 0

  if (access === false) {
    return (
      <Page title={t('skrzynka.tytul')}>
        <EmptyState icon={InboxIcon} title={t('skrzynka.wylaczona')} />
      </Page>
    )
  }
  return (
    <Page
      title={
        <span className="flex items-center gap-2">
          {t('skrzynka.tytul')}
          {fresh > 0 && <Badge tone="warning">{fresh}</Badge>}
        </span>
      }
      text={t(hasMail ? 'skrzynka.opis' : 'skrzynka.opisBezPoczty')}
    >
      <Tabs
        label={t('tytul')}
        options={[
          { value: 'sprawy', label: t('skrzynka.zakladkaSprawy') },
          { value: 'zapros', label: t('skrzynka.zakladkaZapros') },
        ]}
        value={tab}
        onChange={setTab}
      >
        {tab === 'zapros' ? (
          access && <ZaproszeniaDoPanelu requestConfirm={props.requestConfirm} />
        ) : (
          <Requests {...props} inbox={inbox} isWholeOffice={isWholeOffice} onWholeOffice={setIsWholeOffice} />
        )}
      </Tabs>
      {onPowrot && (
        <Button variant="ghost" className="self-center" onClick={onPowrot}>
          {text('szkody.wstecz')}
        </Button>
      )}
    </Page>
  )
}

interface RequestsProps extends Props {
  inbox: ReturnType<typeof usePanelAnswer<Inbox>>
  isWholeOffice: boolean
  onWholeOffice: (isWholeOffice: boolean) => void
}

function Requests(props: RequestsProps) {
  const { inbox, isWholeOffice, onWholeOffice, currentUserRole, userOrgId } = props
  const { t } = useText('panelKlienta')
  const [filter, setFilter] = useState<Filter>('otwarte')
  const shown = inbox.answer && (inbox.answer.prosby ?? []).filter(filters[filter])

  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <ChipGroup
          options={[
            { value: 'otwarte', label: t('skrzynka.otwarte') },
            { value: 'nowe', label: t('skrzynka.nowe') },
            { value: 'wszystkie', label: t('skrzynka.wszystkie') },
          ]}
          value={filter}
          onChange={setFilter}
        />
        {czyMenadzerBiura(currentUserRole, userOrgId) && (
          <Switch label={t('skrzynka.caleBiuro')} checked={isWholeOffice} onChange={onWholeOffice} />
        )}
        <IconButton className="ml-auto" label={t('odswiez')} icon={RefreshCw} onClick={inbox.load} />
      </div>
      {inbox.failure && <Banner tone="danger">{inbox.failure}</Banner>}
      {!shown && !inbox.failure && <Loading />}
      {shown?.length === 0 && <EmptyState icon={InboxIcon} title={t('skrzynka.pusto')} />}
      <ul className="flex flex-col gap-2" {...firstClickOnly}>
        <InPortions key={filter} items={shown ?? []}>
          {(request) => <RequestCard key={request.id} request={request} {...props} />}
        </InPortions>
      </ul>
    </div>
  )
}

function RequestCard({
  request,
  inbox,
  isWholeOffice,
  user,
  coworkers,
  navigateToLead,
}: RequestsProps & { request: ProsbaKlienta }) {
  const { t } = useText('panelKlienta')
  const { t: text } = useText()
  const [busy, run] = useBusy()
  const { id, leadId, klient, status, termin, prowadzi } = request
  // What a colleague works on, the client's own adviser can take back.
  const isMine = toLowerTrimmed(klient.agentEmail) === toLowerTrimmed(user.email) && prowadzi?.uid !== user.uid
  const colleagues = peopleToChoose(coworkers).filter(({ uid }) => uid && (uid !== user.uid || (isMine && prowadzi)))
  const nameOf = namesAmong(colleagues)
  const details = clientRequestDetails(request, text)

  const change = (body: { akcja: string } & Record<string, unknown>) =>
    run(async () => {
      try {
        await callPanelKlientaAgent({ ...body, leadId, id })
        await inbox.load()
      } catch (error) {
        // A colleague may have changed it meanwhile.
        await inbox.load()
        inbox.setFailure(errorMessage(error))
      }
    })
  const setStatus = (next: StatusProsby) => {
    if (next !== status) void change({ akcja: 'prosbaStatus', status: next, byl: status })
  }

  return (
    <li
      className={classes(
        'panel flex flex-wrap items-center gap-x-4 gap-y-3 p-4',
        status === 'nowa' && 'ring-2 ring-warning',
      )}
    >
      <div className="min-w-0 flex-1 basis-72">
        <h3 className="font-semibold">
          {clientRequestTitle(request, text)}{' '}
          {termin && <Badge tone="info">{t('skrzynka.termin', { data: formatDateDMY(termin) })}</Badge>}
        </h3>
        <p className="flex flex-wrap gap-x-3 text-sm">
          {request.bezKarty ? (
            <span className="touch:content-center">{klient.nazwa || leadId}</span>
          ) : (
            <button type="button" className="link touch:min-h-11" onClick={() => navigateToLead(leadId)}>
              {klient.nazwa || leadId}
            </button>
          )}
          {klient.telefon && (
            <a className="link num touch:min-h-11 touch:content-center" href={`tel:${cleanPhone(klient.telefon)}`}>
              {formatPhone(klient.telefon)}
            </a>
          )}
        </p>
        {details && <p className="mt-1 text-sm wrap-break-word">{details}</p>}
        <p className="caption mt-1">
          {[
            formatDateDMY(request.kiedy),
            prowadzi && t('skrzynka.prowadzi', { kto: prowadzi.imie }),
            isWholeOffice && klient.agentEmail,
          ]
            .filter(Boolean)
            .join(' · ')}
        </p>
      </div>
      <div className="flex flex-wrap items-center gap-2">
        <Select
          label={t('statusProsby')}
          size="md"
          className="w-44"
          options={clientRequestStatuses(text)}
          value={status}
          disabled={busy}
          onChange={setStatus}
        />
        {colleagues.length > 0 && !request.bezPrzekazania && (
          <Select
            label={t('skrzynka.przekaz')}
            placeholder={t('skrzynka.przekaz')}
            size="md"
            className="w-44"
            options={colleagues.map((person) => ({ value: person.uid ?? '', label: nameOf(person) }))}
            value=""
            disabled={busy}
            onChange={(uid) => void change({ akcja: 'prosbaPrzekaz', uid })}
          />
        )}
        {status !== 'zalatwiona' && (
          <Button disabled={busy} onClick={() => setStatus('zalatwiona')}>
            {t('zalatwione')}
          </Button>
        )}
      </div>
    </li>
  )
}
