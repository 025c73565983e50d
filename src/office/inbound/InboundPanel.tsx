import { PhoneIncoming, Plus } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { leadDisplayName } from '@/core/leads/leadNames'
import { nazwaLubEmail } from '@/core/people/people'
import type { InboundContact } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { formatRecentTime } from '@/core/time/formatDates'
import { db, readDocument } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { contactPath, createInboundContact, findRepeatCallers } from '@/secretariat/inbound'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { MatterRow } from '@/secretariat/MatterRow'
import { useInboundContacts } from '@/secretariat/officeLists'
import { reportFailure } from '@/secretariat/reportFailure'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { useDraft } from '@/ui/useDraft'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import type { BookingSources } from './BookingForm'
import { clientOf, type ContactForm, emptyContactForm, formOfNext, withDictated } from './contactForm'
import { InboundForm } from './InboundForm'
import { type ContactAction, type ContactHandlers, InboundRow } from './InboundRow'
import { withKnownClients } from './withKnownClients'

interface Props extends BookingSources, ContactHandlers {
  user: OfficePerson
  orgId: string
  /** The advisers whom she serves. */
  bosses: readonly Delegation[]
}

const mostCallers = 4
const mostClosed = 15

const newestFirst = (timeOf: (contact: InboundContact) => string | null) => (a: InboundContact, b: InboundContact) =>
  (timeOf(a) ?? '') > (timeOf(b) ?? '') ? -1 : 1

/** Everybody who called, wrote or came, also those whom the office settles alone. */
export function InboundPanel({ orgId, bosses, ...props }: Props) {
  const { user, leads } = props
  const { t } = useText('sek.InboundPanel')
  const contacts = useInboundContacts(orgId)
  const [isOpen, setOpen] = useState<boolean>()
  const [form, setForm, draft] = useDraft('caller', '', emptyContactForm, {
    mayGo: () => isOpen === false,
    findStored: (id) => readDocument(db, contactPath(id)),
  })
  const [isStoring, store] = useBusy()
  /** As "Anuluj" has left it. */
  const [givenUp, setGivenUp] = useState<ContactForm | null>(null)
  // One that a phone has broken off is open at once.
  if (isOpen === undefined && draft.isTyped) setOpen(true)
  const [opened, setOpened] = useState<{ id: string; action: ContactAction } | null>(null)

  const open = useMemo(() => {
    const waiting = contacts.records.filter(({ outcome }) => outcome === 'open')
    return withKnownClients(waiting, leads).toSorted(newestFirst(({ createdAt }) => createdAt))
  }, [contacts.records, leads])
  const closed = contacts.records
    .filter(({ outcome }) => outcome !== 'open')
    .toSorted(newestFirst(({ handledAt }) => handledAt))
    .slice(0, mostClosed)
  const callers = findRepeatCallers(contacts.records).slice(0, mostCallers)

  async function save() {
    if (!form.topic.trim() && !form.fromName.trim()) {
      return setAiToast({ type: 'error', message: t('napiszPrzynajmniejKtoDzwonilAlboW') })
    }
    const boss = bosses.find(({ bossUid }) => bossUid === form.bossUid)
    const client = clientOf(form, leads)
    try {
      await createInboundContact(
        db,
        {
          ...form,
          orgId,
          bossUid: boss?.bossUid,
          bossEmail: boss?.bossEmail,
          bossName: boss?.bossName,
          fromName: form.fromName || leadDisplayName(client),
          leadId: client?.id,
          leadName: leadDisplayName(client),
          actorEmail: user.email,
          actorName: nazwaLubEmail(user),
        },
        draft.id,
      )
    } catch (error) {
      return reportFailure('[Przychodzące]', error, t('nieUdaloSieZapisac'))
    }
    draft.startAnew()
    setGivenUp(null)
    setOpen(false)
  }

  function cancel() {
    const left = { ...form, leadId: '', recognised: '' }
    setForm(left)
    setGivenUp(left)
    setOpen(false)
  }

  function hear(phrase: string) {
    const next = givenUp && formOfNext(form, givenUp, phrase, { bosses, leads })
    if (next) setGivenUp(null)
    setForm((old) => withDictated(next ?? old, phrase, { bosses, leads }))
  }

  return (
    <Card
      flush
      icon={PhoneIncoming}
      title={t('przychodzaceKtoSieZglosil')}
      badge={open.length > 0 && <Badge tone="warning">{t('otwarte', { ile: open.length })}</Badge>}
      actions={
        <Button
          variant="primary"
          icon={Plus}
          aria-expanded={!!isOpen}
          disabled={isStoring}
          onClick={() => setOpen(!isOpen)}
        >
          {t('zapiszZgloszenie')}
        </Button>
      }
    >
      {callers.length > 0 && (
        <p className="flex flex-wrap items-center gap-1.5 border-t px-4 py-2.5 text-sm narrow:px-3">
          <span className="text-muted">{t('dzwoniaWKolko7Dni')}</span>
          {callers.map(({ key, name, count }) => (
            <Badge key={key} tone="danger">
              {name || key} · {count}×
            </Badge>
          ))}
        </p>
      )}
      {isOpen && (
        <InboundForm
          form={form}
          onChange={setForm}
          onDictate={hear}
          bosses={bosses}
          leads={leads}
          onSave={() => store(save)}
          onCancel={cancel}
        />
      )}
      <ListOutcome of={contacts}>
        {open.length + closed.length === 0 && (
          <EmptyState
            icon={PhoneIncoming}
            title={t('nicNiePrzyszlo')}
            text={t('tuZapisujeszKazdyTelefonIMail')}
            className="border-t"
          />
        )}
        <ul>
          <InPortions items={open} portion={50}>
            {(contact) => (
              <InboundRow
                key={contact.id}
                {...props}
                contact={contact}
                boss={bosses.find(({ bossUid }) => bossUid === contact.bossUid)}
                action={opened?.id === contact.id ? opened.action : null}
                onAction={(action) => setOpened(action && { id: contact.id, action })}
              />
            )}
          </InPortions>
          {closed.map((contact) => (
            <ClosedContact key={contact.id} contact={contact} />
          ))}
        </ul>
      </ListOutcome>
    </Card>
  )
}

function ClosedContact({ contact }: { contact: Stored<InboundContact> }) {
  const { t } = useText('sek.InboundPanel')
  const { outcome, fromName, topic, handledAt, outcomeNote } = contact
  return (
    <MatterRow
      title={fromName || t('nieznany')}
      text={topic}
      quote={outcomeNote}
      meta={formatRecentTime(handledAt)}
      badges={
        outcome === 'handled' ? (
          <Badge tone="success">{t('zalatwione')}</Badge>
        ) : outcome === 'scheduled' ? (
          <Badge tone="warning">{t('umowione')}</Badge>
        ) : (
          <Badge tone="accent">{t('przekazaneDoradcy')}</Badge>
        )
      }
    />
  )
}
