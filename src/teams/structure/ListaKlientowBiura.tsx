/*
 * Lists one office's clients with a search, a filter by agent and a limit that grows on demand.
 * The cards pass through officeClients together with the protection flag, and clientsFound then
 * narrows the result; both steps are memoized, so asking for more rows changes only the slice that
 * is drawn. The number in the title counts the clients found, not the rows on screen. A click
 * hands the client's id to the parent, which decides what opens.
 */
import { Users } from 'lucide-react'
import { useMemo, useState } from 'react'
import { statusLabel } from '@/core/leads/leadVocabulary'
import { namesAmong } from '@/core/people/people'
import type { Lead } from '@/core/records/lead'
import { dataPl } from '@/core/time/formatDates'
import type { OsobaBiura } from '@/reports/statistics'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Dot } from '@/ui/Dot'
import { ListRow } from '@/ui/ListRow'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { clientsFound, officeClients } from './officeClients'

interface Props {
  karty: readonly Lead[]
  ludzie: readonly OsobaBiura[]
  /** The office protects its agents' clients. */
  ochrona: boolean
  otworz: (leadId: string) => void
}

/**
 * Rows shown at first and added with each press of the button. Of 250 clients found, 100 show,
 * then 200, then all 250, and the button goes away because the limit of 300 is no longer exceeded.
 */
const portion = 100

/** The clients of one office, for its structure's director. */
export function ListaKlientowBiura({ karty, ludzie, ochrona, otworz }: Props) {
  const { t } = useText('strukturaDyrektor')
  const [search, setSearch] = useState('')
  // Either a person's id or the value of the option for all agents; clientsFound gets it as it is.
  const [agentId, setAgentId] = useState('')
  const [limit, setLimit] = useState(portion)
  // Kept apart from the filtering so that typing in the search does not prepare the whole list
  // again. It is redone when the cards, the people or the protection flag change.
  const clients = useMemo(() => officeClients(karty, ludzie, ochrona), [karty, ludzie, ochrona])
  const found = useMemo(() => clientsFound(clients, agentId, search), [clients, agentId, search])
  // The names get the whole list of people at once, and the select below uses them as its labels.
  const nameOf = namesAmong(ludzie)

  // Wraps a state setter so that a new search or agent also takes the list back to its first
  // portion. Without this, a limit grown to 500 under one filter would stay for the next. The type
  // parameter lets both inputs share the wrapper, and its trailing comma keeps it from being
  // parsed as a JSX tag.
  const fromTheTop =
    <Value,>(set: (value: Value) => void) =>
    (value: Value) => {
      set(value)
      setLimit(portion)
    }

  return (
    <Card flush icon={Users} title={t('liczbaKlientow', { n: found.length })}>
      <div className="flex flex-wrap gap-2 px-4 pb-3">
        <SearchInput
          className="min-w-0 flex-1 basis-60"
          placeholder={t('szukajKlienta')}
          value={search}
          onChange={fromTheTop(setSearch)}
        />
        <Select
          size="md"
          className="w-56 narrow:w-full"
          label={t('agent')}
          options={[
            { value: '', label: t('wszyscyAgenci') },
            ...ludzie.map((person) => ({ value: person.id, label: nameOf(person) })),
          ]}
          value={agentId}
          onChange={fromTheTop(setAgentId)}
        />
      </div>
      {ochrona && <Banner className="mx-4 mb-3">{t('ochronaInfo')}</Banner>}
      <div className="border-t empty:hidden">
        {found.slice(0, limit).map(({ id, nazwa, status, opiekun, kiedy, isSold }) => (
          <ListRow
            key={id}
            leading={<Dot tone={isSold ? 'success' : 'neutral'} />}
            title={nazwa || t('klient')}
            text={statusLabel(status)}
            onClick={() => otworz(id)}
          >
            <span className="w-44 truncate text-sm text-soft narrow:hidden">{opiekun}</span>
            <span className="caption num">{dataPl(kiedy) || '—'}</span>
          </ListRow>
        ))}
      </div>
      {found.length === 0 && <p className="border-t p-4 text-center text-sm text-muted">{t('brakKlientow')}</p>}
      {found.length > limit && (
        <div className="border-t p-3 text-center">
          <Button onClick={() => setLimit(limit + portion)}>{t('pokazWiecej')}</Button>
        </div>
      )}
    </Card>
  )
}
