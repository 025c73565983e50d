import { Users } from 'lucide-react'
import { useState } from 'react'
import { addressesIn } from '@/core/contact/emails'
import { mayWriteTo } from '@/core/leads/consents'
import { statusLabel } from '@/core/leads/leadVocabulary'
import { searched, searchTest } from '@/ui/nameSearch'
import { Checkbox } from '@/ui/Checkbox'
import { ChipGroup } from '@/ui/ChipGroup'
import { Dialog } from '@/ui/Dialog'
import { toggled } from '@/ui/option'
import { SearchInput } from '@/ui/SearchInput'
import { useText } from '@/ui/useText'
import { WindowedList } from '@/ui/WindowedList'
import { refusedAddresses, type StudioClient } from './recipients'

const everybody = ' all'

interface Props {
  clients: readonly StudioClient[]
  ticked: readonly string[]
  setTicked: (ids: string[]) => void
  onAdd: (addresses: string[]) => void
  onClose: () => void
}

export function ClientPicker({ clients, ticked, setTicked, onAdd, onClose }: Props) {
  const { t } = useText('emailStudio')
  const { t: text } = useText()
  const [search, setSearch] = useState('')
  const [chip, setChip] = useState(everybody)
  const statusOf = ({ status }: StudioClient) => status ?? ''
  const labelOf = (status: string) => statusLabel(status, text) || t('noStatus')
  const counts = new Map<string, number>()
  for (const client of clients) counts.set(statusOf(client), (counts.get(statusOf(client)) ?? 0) + 1)
  const isFound = searchTest(search)
  const visible = clients.filter(
    (client) => (chip === everybody || statusOf(client) === chip) && isFound(searched([client.name, client.email])),
  )
  const chosen = new Set(ticked)
  const refused = refusedAddresses(clients)
  const hasRefused = (client: StudioClient) =>
    !mayWriteTo(client, 'campaign') || addressesIn(client.email).some((address) => refused.has(address))
  const offered = new Set(visible.filter((client) => !hasRefused(client)).map(({ id }) => id))
  const isWhole = offered.size > 0 && [...offered].every((id) => chosen.has(id))

  return (
    <Dialog
      size="lg"
      tall
      flush
      icon={Users}
      title={t('pickerTitle')}
      subtitle={t('pickerSubtitle')}
      dirty={false}
      submitLabel={t('pickerAddSelected', { count: ticked.length })}
      submitDisabled={ticked.length === 0}
      onSubmit={() =>
        onAdd(clients.filter(({ id }) => chosen.has(id)).map(({ email = '' }) => addressesIn(email)[0] ?? email))
      }
      onClose={onClose}
    >
      <div className="flex flex-col gap-3 border-b p-4">
        <SearchInput placeholder={t('pickerSearchPlaceholder')} value={search} onChange={setSearch} />
        <ChipGroup
          inOneRow
          value={chip}
          onChange={setChip}
          options={[
            { value: everybody, label: t('pickerAllStatuses', { count: clients.length }) },
            ...[...counts]
              .sort(([a], [b]) => (a < b ? -1 : 1))
              .map(([status, count]) => ({
                value: status,
                label: `${labelOf(status)} (${count})`,
              })),
          ]}
        />
        {visible.length > 0 && (
          <Checkbox
            label={t('pickerSelectAllVisible', { count: offered.size })}
            checked={isWhole}
            mixed={!isWhole && [...offered].some((id) => chosen.has(id))}
            disabled={offered.size === 0}
            onChange={() =>
              setTicked(isWhole ? ticked.filter((id) => !offered.has(id)) : [...new Set([...ticked, ...offered])])
            }
          />
        )}
      </div>
      {visible.length === 0 ? (
        <p className="p-6 text-center text-muted">{t('pickerNoResults')}</p>
      ) : (
        <WindowedList items={visible} itemKey={({ id }) => id}>
          {(client) => (
            <Checkbox
              className="w-full border-b px-4 py-2"
              label={client.name || t('noName')}
              hint={[client.email, labelOf(statusOf(client)), hasRefused(client) && t('pickerRefused')]
                .filter(Boolean)
                .join(' · ')}
              checked={chosen.has(client.id)}
              disabled={hasRefused(client)}
              onChange={() => setTicked(toggled(ticked, client.id))}
            />
          )}
        </WindowedList>
      )}
    </Dialog>
  )
}
