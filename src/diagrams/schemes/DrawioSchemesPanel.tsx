/*
 * Lists a person's saved schemes and swaps the list for the editor once one is opened. `opened`
 * decides which of the two is shown: a card or the button for a new scheme sets it, closing the
 * editor clears it. The list is live, so additions, new names and deletions reach the cards
 * through `useList` and nothing here edits the records by hand.
 */
import { Plus, Trash2, Workflow } from 'lucide-react'
import { useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { orderBy, type Stored } from '@/core/database/documents'
import { dateFormat } from '@/core/texts/intlFormats'
import { languageOf } from '@/core/texts/languages'
import { drawioSavesPath } from '@/core/database/paths'
import type { DrawioSave } from '@/core/records/diagrams'
import type { SessionUser } from '@/core/records/user'
import { errorMessage } from '@/core/texts/userError'
import { db, deleteDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { IconTile } from '@/ui/IconTile'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { type LiveList, useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { SchemeEditor } from './SchemeEditor'
import type { OpenedScheme } from './schemeWriter'

interface Props {
  user: Pick<SessionUser, 'uid'>
  requestConfirm: RequestConfirm
}

/**
 * The null id marks a scheme that has no record yet: the editor starts it as idle and watches no
 * document until a first write has given it an id.
 */
const newScheme: OpenedScheme = { id: null, name: '', xml: '' }

/** A person's schemes, or the one that he has opened. */
export function DrawioSchemesPanel({ user: { uid }, requestConfirm }: Props) {
  const { t } = useText('diagramy')
  const { t: own } = useText('sek.DrawioSchemesPanel')
  const [opened, setOpened] = useState<OpenedScheme | null>(null)
  // Last changed first. The subscription belongs to the panel rather than to the list, so it goes
  // on while the editor is open.
  const schemes = useList<DrawioSave>(drawioSavesPath(uid), [orderBy('updatedAt', 'desc')])

  async function remove({ id, name }: Stored<DrawioSave>) {
    // Declining leaves before anything is touched.
    if (!(await isConfirmed(requestConfirm, t('confirmDelete', { name }), 'danger'))) return
    try {
      // The card is not taken out here; it goes when the live list reports the change. After a
      // failure it therefore simply stays, beside the message.
      await deleteDocument(db, drawioSavesPath(uid, id))
    } catch (error) {
      setAiToast({ type: 'error', message: own('bladUsuwania', { error: errorMessage(error) }) })
    }
  }

  // This early return has to come after the hooks above, which React needs to run in the same
  // order on each render.
  if (opened) {
    const close = () => setOpened(null)
    // The editor takes its starting values from `scheme` when it mounts and has no key. Going back
    // through the list between two schemes is what gives each a fresh editor.
    return <SchemeEditor uid={uid} scheme={opened} requestConfirm={requestConfirm} onClose={close} />
  }
  return (
    <div className="flex h-full flex-col gap-4 overflow-y-auto p-5 narrow:p-3">
      <div className="flex flex-wrap items-center justify-between gap-3">
        <p className="text-sm text-muted">{t('intro')}</p>
        <Button variant="primary" icon={Plus} onClick={() => setOpened(newScheme)}>
          {t('new')}
        </Button>
      </div>
      <SchemeCards schemes={schemes} onOpen={setOpened} onRemove={(scheme) => void remove(scheme)} />
      <p className="caption mt-auto">{t('license')}</p>
    </div>
  )
}

interface CardsProps {
  schemes: LiveList<DrawioSave>
  onOpen: (scheme: OpenedScheme) => void
  onRemove: (scheme: Stored<DrawioSave>) => void
}

/**
 * A failed list is told apart from an empty one by the order of the checks: the error comes first,
 * then loading, and only then does an empty `records` mean that there are no schemes. In a card,
 * opening and deleting are buttons side by side, since a button may not hold another and a click
 * on delete must not open the scheme.
 */
function SchemeCards({ schemes: { records, loading, error }, onOpen, onRemove }: CardsProps) {
  const { t, language } = useText('diagramy')
  const { t: own } = useText('sek.DrawioSchemesPanel')
  if (error) return <LoadFailed title={own('bladListy')} />
  if (loading) return <Loading />
  if (records.length === 0) return <EmptyState icon={Workflow} title={t('empty')} />

  return (
    <ul className="grid grid-cols-[repeat(auto-fill,minmax(15rem,1fr))] gap-3">
      {records.map((scheme) => (
        <li key={scheme.id} className="panel flex items-center gap-1 pr-2 transition-colors hover:bg-fill">
          <button
            type="button"
            className="flex min-w-0 flex-1 items-center gap-3 rounded-lg p-3 text-left -outline-offset-2"
            onClick={() => onOpen(scheme)}
          >
            <IconTile icon={Workflow} />
            <span className="min-w-0">
              <span className="block truncate font-medium">{scheme.name}</span>
              <span className="caption">{formatSaveTime(scheme.updatedAt, language)}</span>
            </span>
          </button>
          <IconButton
            label={t('delete')}
            icon={Trash2}
            size="sm"
            variant="danger-quiet"
            onClick={() => onRemove(scheme)}
          />
        </li>
      ))}
    </ul>
  )
}

const dayAndTime = dateFormat({ dateStyle: 'medium', timeStyle: 'short' })

function formatSaveTime(time: number | undefined, language: string): string {
  // A record without a time, or with 0, gets an empty caption rather than a date from 1970.
  return time ? dayAndTime(languageOf(language).locale).format(time) : ''
}
