import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { sameValue } from '@/core/database/storedValues'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { getEffectiveFinancialPreferences } from '@/core/people/structurePolicy'
import type { Lead, LoadedLead } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { AdviserOf, PortfolioPreferences, SessionUser } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { fetchFullLead } from '@/leads/leadData'
import { db, newDocumentId } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { useLatest } from '@/ui/useLive'
import { ClientWindow, type ClientWindowActions, type OpenedClient } from './client/ClientWindow'
import { type ClientSaver, portfolioSource } from './client/saveClient'
import { UnsavedClientQuestion } from './client/UnsavedClientQuestion'
import { clientRowId } from './list/ClientCard'
import type { Loading } from './list/NoClients'
import { PortfolioList, usePortfolioChoice } from './list/PortfolioList'
import type { PortfolioType } from './list/portfolioList'

interface Props {
  leads: readonly LoadedLead[]
  loading: Loading
  user: SessionUser
  adviserOf: AdviserOf
  orgData: (Organization & { id: string }) | null
  /** Whose clients these are: the user's own, or those of the adviser for whom he works. */
  owner: ClientSaver['owner']
  portfolioPreferences: PortfolioPreferences
  /** A client to open at once. */
  forcedLeadId: string | null
  mayUndoSale: (lead: Lead) => boolean
  actions: ClientWindowActions & {
    onClearForcedId: () => void
    onBack: () => void
    /** To where the client to open at once was opened. Missing when that was here. */
    onReturn?: () => void
  }
}

/** The agent's book of sold policies: the list of its clients, or one of them. */
export function PortfolioView(props: Props) {
  const { leads, loading, user, orgData, owner, portfolioPreferences, forcedLeadId, actions } = props
  const choice = usePortfolioChoice()
  const [client, setClient] = useState<OpenedClient | null>(null)
  const [isUnsaved, setIsUnsaved] = useState(false)
  const rates = getEffectiveFinancialPreferences(user, orgData)
  const latest = useLatest()
  const keepListPlace = useReturnToRow(client)
  const { onClearForcedId } = actions

  function open(lead: LoadedLead, isSentHere = false) {
    if (lead.isMaskedByRodo) return setAiToast({ type: 'info', message: translate('sek.PortfolioView.daneChronione') })
    show(wholeRecord(lead).then((whole) => ({ lead: whole, isNew: false, isSentHere })))
  }

  /** What was asked for last, so that a client who comes late does not push aside one who is being typed. */
  function show(opened: Promise<OpenedClient>) {
    void latest(opened).then((next) => {
      keepListPlace()
      setClient(next)
    })
  }

  const listed = leads.find(({ id }) => id === client?.lead.id)
  // He was handed over, or his adviser has ended an assistant's access.
  const isGone = !loading.isLoading && (!listed || listed.isMaskedByRodo)
  if (client && !client.isNew && !isUnsaved && isGone) setClient(null)

  const takeNews = useEffectEvent((lead: LoadedLead) => {
    if (client && !isUnsaved && !sameValue(lead, client.lead))
      setClient({ ...client, lead, times: (client.times ?? 0) + 1 })
  })
  const lookAgain = useEffectEvent(() => listed && void latest(wholeRecord(listed)).then(takeNews))
  // Others may have changed him while this view waited behind another client's card.
  useEffect(() => void lookAgain(), [])

  const forcedLead = forcedLeadId ? leads.find(({ id }) => id === forcedLeadId) : undefined
  const isOpenAlready = client !== null && client.lead.id === forcedLeadId
  const isHeldBack = forcedLead !== undefined && isUnsaved && !isOpenAlready
  useEffect(() => {
    if (!forcedLead || isHeldBack) return
    onClearForcedId()
    if (!isOpenAlready) open(forcedLead, true)
  })

  return (
    <>
      {client ? (
        <ClientWindow
          key={`${client.lead.id} ${client.times}`}
          client={client}
          clients={leads}
          claimsSummary={(listed ?? client.lead).szkodySkrot}
          author={user}
          adviser={props.adviserOf(client.lead)}
          owner={client.owner ?? owner}
          orgId={user.orgId || orgData?.id || ''}
          rates={rates}
          mayUndoSale={client.isNew || props.mayUndoSale(client.lead)}
          actions={actions}
          onUnsaved={setIsUnsaved}
          onClose={(client.isSentHere && actions.onReturn) || (() => setClient(null))}
        />
      ) : (
        <PortfolioList
          leads={leads}
          loading={loading}
          choice={choice}
          rates={rates}
          shows={portfolioPreferences}
          onBack={actions.onBack}
          onAdd={() => show(Promise.resolve({ lead: newClient(choice[0].type, owner), isNew: true, owner }))}
          onOpen={(lead) => open(lead)}
          onPhoneClick={actions.onPhoneClick}
        />
      )}
      {isHeldBack && <UnsavedClientQuestion onLeave={() => setClient(null)} onStay={onClearForcedId} />}
    </>
  )
}

/** The list's copy lacks the history. It does where the whole record cannot be read: the save writes only changes. */
function wholeRecord(lead: LoadedLead): Promise<LoadedLead> {
  return fetchFullLead(db, lead.id).then(
    (whole) => whole ?? lead,
    (error: unknown) => {
      console.error('Błąd pobierania pełnych danych klienta:', error)
      return lead
    },
  )
}

/** By this id his window is told from others: he is stored under the one that his form draws. */
function newClient(type: PortfolioType, owner: ClientSaver['owner']): Lead {
  return {
    id: newDocumentId(),
    clientType: type === 'group' ? 'Instytucja' : 'Osoba',
    status: statusSprzedana,
    agentEmail: owner.email,
    source: portfolioSource,
  }
}

/** Closing a client leads back to his row, in the list as it was left. What it gives is called before a client opens. */
function useReturnToRow(client: OpenedClient | null): () => void {
  const last = useRef<OpenedClient>(null)
  const listPlace = useRef(0)
  useEffect(() => {
    if (!client && last.current) {
      const { lead, isNew } = last.current
      document.querySelector('main')?.scrollTo(0, listPlace.current)
      // With a new policy he is the first of the list, and the next client stands where he stood.
      document.getElementById(clientRowId(lead.id))?.focus({ preventScroll: !isNew })
    }
    last.current = client
  }, [client])

  return () => {
    if (!last.current) listPlace.current = document.querySelector('main')?.scrollTop ?? 0
  }
}
