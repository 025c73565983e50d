import { FileSignature, Plus } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Lead } from '@/core/records/lead'
import type { OfficeDocument } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import type { Translate } from '@/core/texts/text'
import { db } from '@/platform/database'
import { AttachmentLink } from '@/secretariat/AttachmentLink'
import type { OfficePerson } from '@/secretariat/delegations'
import { DeleteButton } from '@/secretariat/DeleteButton'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { MatterRow } from '@/secretariat/MatterRow'
import { countToChase, deleteOfficeDocument, documentChaseState, markDocumentSent } from '@/secretariat/officeDocuments'
import { useOfficeDocuments } from '@/secretariat/officeLists'
import { useWriting } from '@/secretariat/useWriting'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { SearchInput } from '@/ui/SearchInput'
import { useText } from '@/ui/useText'
import { CloseDocument } from './CloseDocument'
import { DocumentForm } from './DocumentForm'
import { type DocumentFilter, passesFilter, shownDocuments } from './shownDocuments'

interface Props {
  user: OfficePerson
  orgId: string
  leads?: readonly Lead[]
  /** The advisers whom an assistant serves. */
  bosses?: readonly Delegation[]
  /** Only this person's documents. */
  forOwnerUid?: string
}

type Result = 'signed' | 'rejected'

const filters: [DocumentFilter, string][] = [
  ['open', 'sek.DocumentsPanel.wToku'],
  ['signed', 'sek.DocumentsPanel.podpisane'],
  ['rejected', 'sek.DocumentsPanel.odmowy'],
  ['all', 'sek.DocumentsPanel.wszystkie'],
]

/** What went out to clients to be signed, and has not come back yet. */
export function DocumentsPanel({ user, orgId, leads = [], bosses = [], forOwnerUid }: Props) {
  const { t } = useText()
  const documents = useOfficeDocuments(orgId, {
    ownerUid: forOwnerUid,
    served: bosses.map(({ bossUid }) => bossUid),
  })
  const [filter, setFilter] = useState<DocumentFilter>('open')
  const [search, setSearch] = useState('')
  const [isAdding, setAdding] = useState(false)
  const [closing, setClosing] = useState<{ id: string; result: Result } | null>(null)
  const shown = shownDocuments(documents.records, filter, search)
  const toChase = countToChase(documents.records)

  return (
    <Card
      flush
      icon={FileSignature}
      title={t('sek.DocumentsPanel.dokumentyDoPodpisu')}
      text={t('sek.DocumentsPanel.coWyszloDoKlientaIJeszcze')}
      actions={
        <Button variant="primary" icon={Plus} onClick={() => setAdding(true)}>
          {t('sek.DocumentsPanel.dopiszDokument')}
        </Button>
      }
    >
      <div className="flex flex-col gap-3 px-4 pb-3 narrow:px-3">
        {toChase > 0 && (
          <Banner tone="warning">
            {toChase === 1
              ? t('sek.DocumentsPanel.jedenDokumentCzekaDluzejNizUstalilismy')
              : t('sek.DocumentsPanel.dokumentyCzekajaDluzejNizUstalilismyCzas', { doPonaglenia: toChase })}
          </Banner>
        )}
        <div className="flex flex-wrap items-center justify-between gap-2">
          <ChipGroup
            inOneRow
            label={t('sek.DocumentsPanel.dokumentyDoPodpisu')}
            options={filters.map(([value, key]) => ({
              value,
              label: t(key),
              count: documents.records.filter((document) => passesFilter(document, value)).length,
            }))}
            value={filter}
            onChange={setFilter}
          />
          <SearchInput
            className="@2xl/area:w-60"
            placeholder={t('sek.DocumentsPanel.szukaj')}
            value={search}
            onChange={setSearch}
          />
        </div>
      </div>
      <ListOutcome of={documents}>
        {shown.length === 0 && (
          <EmptyState
            icon={FileSignature}
            title={t(filter === 'open' ? 'sek.DocumentsPanel.nicNieCzekaNaPodpis' : 'sek.DocumentsPanel.pusto')}
            className="border-t"
          />
        )}
        <ul>
          <InPortions items={shown} portion={50}>
            {(document) => (
              <DocumentRow
                key={document.id}
                document={document}
                onClose={(result) => setClosing({ id: document.id, result })}
              />
            )}
          </InPortions>
        </ul>
      </ListOutcome>
      {isAdding && (
        <DocumentForm user={user} orgId={orgId} leads={leads} bosses={bosses} onClose={() => setAdding(false)} />
      )}
      {closing && (
        <CloseDocument documentId={closing.id} result={closing.result} user={user} onClose={() => setClosing(null)} />
      )}
    </Card>
  )
}

function waitingText(days: number, t: Translate): string {
  if (days < 1) return t('wyslanyDzis')
  return days === 1 ? t('czekaDzien') : t('czekaDni', { p0: days })
}

function DocumentRow({ document, onClose }: { document: Stored<OfficeDocument>; onClose: (result: Result) => void }) {
  const { t } = useText('sek.DocumentsPanel')
  const { writing, write } = useWriting('[Podpisy]')
  const { id, title, leadName, ownerName, status, fileUrl, fileName, closeNote, chaseAfterDays } = document
  const chase = documentChaseState(document)

  async function markSent() {
    if (!(await write(id, () => markDocumentSent(db, id)))) return
    setAiToast({ type: 'success', message: t('odliczanieRuszyloPrzypomnimyZaDni', { p0: chaseAfterDays || 7 }) })
  }

  return (
    <MatterRow
      title={title}
      tone={chase?.doPonaglenia ? 'warning' : undefined}
      quote={closeNote}
      meta={[leadName || t('bezKlienta'), ownerName].filter(Boolean).join(' • ')}
      badges={
        <>
          {status === 'draft' && <Badge>{t('przygotowany')}</Badge>}
          {chase && <Badge tone={chase.doPonaglenia ? 'warning' : 'info'}>{waitingText(chase.dni, t)}</Badge>}
          {status === 'signed' && <Badge tone="success">{t('podpisany')}</Badge>}
          {status === 'rejected' && <Badge tone="danger">{t('odmowa')}</Badge>}
        </>
      }
      actions={
        (status === 'draft' || status === 'sent') && (
          <>
            {status === 'draft' && (
              <Button disabled={!!writing} onClick={markSent}>
                {t('wyslany')}
              </Button>
            )}
            <Button disabled={!!writing} onClick={() => onClose('signed')}>
              {t('podpisany')}
            </Button>
            <Button disabled={!!writing} onClick={() => onClose('rejected')}>
              {t('odmowa')}
            </Button>
            {status === 'draft' && (
              <DeleteButton
                label={t('usun')}
                isBusy={!!writing}
                onDelete={() => write(id, () => deleteOfficeDocument(db, id))}
              />
            )}
          </>
        )
      }
    >
      {fileUrl && (
        <p className="text-sm">
          <AttachmentLink attachment={{ name: fileName || t('pobierzPlik'), url: fileUrl }} />
        </p>
      )}
    </MatterRow>
  )
}
