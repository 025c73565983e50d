import { BookOpenText, Check, Copy, Pencil, Plus } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { KnowledgeEntry } from '@/core/records/office'
import { translateStoredValue } from '@/core/texts/text'
import { db } from '@/platform/database'
import { hasScreenKeyboard } from '@/platform/device'
import type { OfficePerson } from '@/secretariat/delegations'
import { DeleteButton } from '@/secretariat/DeleteButton'
import { countKnowledgeUse, deleteKnowledgeEntry, knowledgeCategories } from '@/secretariat/knowledgeEntries'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { useKnowledgeEntries } from '@/secretariat/officeLists'
import { useWriting } from '@/secretariat/useWriting'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { copyText } from '@/ui/copyText'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { anyCategory, foundEntries } from './foundEntries'
import { KnowledgeForm } from './KnowledgeForm'

interface Props {
  user: OfficePerson
  orgId: string
}

const oftenUsed = 5
const copiedShownMs = 2000

/** Ready answers for the phone, searched while the client waits. */
export function KnowledgePanel({ user, orgId }: Props) {
  const { t } = useText('sek.KnowledgePanel')
  const entries = useKnowledgeEntries(orgId)
  const [search, setSearch] = useState('')
  const [category, setCategory] = useState<string>(anyCategory)
  const [edited, setEdited] = useState<Stored<KnowledgeEntry> | 'new' | null>(null)
  const [unfoldedId, setUnfoldedId] = useState<string | null>(null)
  const found = foundEntries(entries.records, search, category)

  return (
    <Card
      flush
      icon={BookOpenText}
      title={t('bazaWiedzyCoOdpowiadamy')}
      count={entries.records.length}
      actions={
        <Button variant="primary" icon={Plus} onClick={() => setEdited('new')}>
          {t('dodaj')}
        </Button>
      }
    >
      <div className="flex flex-wrap gap-2 px-4 pb-3 narrow:px-3">
        <SearchInput
          autoFocus={!hasScreenKeyboard()}
          className="flex-1 basis-56"
          placeholder={t('czegoSzukaszKlientCzeka')}
          value={search}
          onChange={setSearch}
        />
        <Select
          size="md"
          label={t('kategoria')}
          className="w-48 narrow:w-full"
          options={[
            { value: anyCategory, label: t('wszystkie') },
            ...knowledgeCategories.map((value) => ({ value: String(value), label: translateStoredValue(value) })),
          ]}
          value={category}
          onChange={setCategory}
        />
      </div>
      <ListOutcome of={entries}>
        {found.length === 0 && (
          <EmptyState
            icon={BookOpenText}
            title={search.trim() ? t('nicNieZnaleziono') : t('bazaJestJeszczePusta')}
            text={t('wpisujTuOdpowiedziNaPytaniaKtore')}
            className="border-t"
          />
        )}
        <ul>
          {found.map((entry) => (
            <KnowledgeRow
              key={entry.id}
              entry={entry}
              isAuthor={toLowerTrimmed(entry.createdBy) === toLowerTrimmed(user.email)}
              isUnfolded={entry.id === unfoldedId}
              onUnfold={() => setUnfoldedId(entry.id === unfoldedId ? null : entry.id)}
              onEdit={() => setEdited(entry)}
            />
          ))}
        </ul>
      </ListOutcome>
      {edited && (
        <KnowledgeForm
          user={user}
          orgId={orgId}
          entry={edited === 'new' ? undefined : edited}
          onClose={() => setEdited(null)}
        />
      )}
    </Card>
  )
}

interface RowProps {
  entry: Stored<KnowledgeEntry>
  isAuthor: boolean
  isUnfolded: boolean
  onUnfold: () => void
  onEdit: () => void
}

function KnowledgeRow({ entry, isAuthor, isUnfolded, onUnfold, onEdit }: RowProps) {
  const { t } = useText('sek.KnowledgePanel')
  const { id, question, answer, context, category, uses } = entry
  const { writing, write } = useWriting('[Baza wiedzy]')
  const [isCopied, setCopied] = useState(false)

  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), copiedShownMs)
    return () => clearTimeout(timer)
  }, [isCopied])

  async function copy() {
    if (!(await copyText(answer))) {
      return setAiToast({ type: 'error', message: t('przegladarkaNiePozwolilaSkopiowacZaznacz') })
    }
    setCopied(true)
    countKnowledgeUse(db, id).catch((error: unknown) => console.error('[Baza wiedzy]', error))
  }

  return (
    <li aria-label={question} className="flex flex-col gap-2 border-t px-4 py-3 narrow:px-3">
      <p className="flex flex-wrap gap-1.5">
        <Badge>{translateStoredValue(category)}</Badge>
        {uses >= oftenUsed && (
          <Badge tone="success">
            {t('uzywane')} {uses}×
          </Badge>
        )}
      </p>
      <h3 className="font-semibold wrap-anywhere">{question}</h3>
      <p className="rounded-md bg-fill p-3 wrap-anywhere whitespace-pre-wrap">{answer}</p>
      <div className="flex flex-wrap items-center gap-2">
        <Button icon={isCopied ? Check : Copy} onClick={() => void copy()}>
          {isCopied ? t('skopiowane') : t('kopiujOdpowiedz')}
        </Button>
        {context && (
          <Button variant="ghost" aria-expanded={isUnfolded} onClick={onUnfold}>
            {isUnfolded ? t('zwin') : t('naCoUwazac')}
          </Button>
        )}
        <span className="ml-auto flex">
          <IconButton label={t('zmienOdpowiedz')} icon={Pencil} onClick={onEdit} />
          {isAuthor && (
            <DeleteButton
              label={t('usun')}
              isBusy={writing === id}
              onDelete={() => write(id, () => deleteKnowledgeEntry(db, id))}
            />
          )}
        </span>
      </div>
      {isUnfolded && context && (
        <p className="rounded-md bg-warning-soft p-3 text-sm wrap-anywhere whitespace-pre-wrap text-warning-text">
          {context}
        </p>
      )}
    </li>
  )
}
