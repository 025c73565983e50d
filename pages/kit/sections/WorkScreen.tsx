/*
 * Puts a whole work screen together: a bar with views, search and sorting above a windowed list of
 * 10,000 clients. The search text narrows the list on each render, while the open row and the
 * selected rows are remembered by id and so don't depend on position. The list's ref serves for
 * jumping to a row by key. Row clicks, checkboxes and the Escape key all write to this one
 * component's state.
 */
import { ArrowUpDown, ListChecks, Pin, Plus } from 'lucide-react'
import { useRef, useState } from 'react'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { toggled } from '@/ui/option'
import { SearchInput } from '@/ui/SearchInput'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { StatusBadge, statusTint } from '@/ui/StatusBadge'
import { useEscape } from '@/ui/useEscape'
import { WindowedList, type WindowedListHandle } from '@/ui/WindowedList'
import { WorkBar } from '@/ui/WorkBar'
import { MeetingFields } from '../MeetingFields'
import { clients, optionsOf } from '../samples'

/**
 * Values equal labels here, so the starting view and order in WorkScreen must repeat one of these
 * texts exactly.
 */
const views = optionsOf('Priorytety', 'Wszystkie', 'Brak Kontaktu', 'Bez APK')
const orders = optionsOf('Pilne Zadania', 'Najnowsze', 'Alfabetycznie')

export default function WorkScreen() {
  const [view, setView] = useState('Wszystkie')
  const [order, setOrder] = useState('Pilne Zadania')
  const [search, setSearch] = useState('')
  // A single id, so at most one row is open: clicking another row replaces it and clicking the
  // open row sets null.
  const [openId, setOpenId] = useState<string | null>(null)
  // Ids stay selected when a search hides their rows. The button in the bar looks pressed while
  // anything is selected and empties the whole list.
  const [selected, setSelected] = useState<string[]>([])
  // Null until the list has mounted, hence the optional call. scrollToKey takes the string that
  // itemKey returns, such as 'client-5000', not a position.
  const list = useRef<WindowedListHandle>(null)
  // An empty search matches everything, since every string includes the empty one. Both sides are
  // lowercased, so "WIL" finds "Wilczek", but accents still count: "lukasz" doesn't find "Łukasz".
  const found = clients.filter((client) => client.name.toLowerCase().includes(search.toLowerCase()))
  // The flag is true only while a row is open, so with none open there is nothing for Escape to
  // close.
  useEscape(() => setOpenId(null), openId !== null)

  // The fixed height with its own overflow makes this panel scroll instead of the page. The orange
  // edge goes to places 2, 7, 12 and so on, by position in the list, so it moves to other clients
  // when the search changes.
  return (
    <div className="panel h-140 overflow-y-auto">
      <WorkBar
        title="Moi Klienci"
        views={<Segments label="Widok" options={views} value={view} onChange={setView} />}
        actions={
          <>
            <Button variant="ghost" onClick={() => list.current?.scrollToKey('client-5000')}>
              5000
            </Button>
            <Button variant="primary" icon={Plus} compact>
              Nowy Klient
            </Button>
          </>
        }
      >
        <Button icon={ListChecks} compact pressed={selected.length > 0} onClick={() => setSelected([])}>
          Zaznacz
        </Button>
        <SearchInput className="flex-1" value={search} onChange={setSearch} />
        <Select
          label="Kolejność"
          size="md"
          icon={ArrowUpDown}
          compact
          className="w-44"
          options={orders}
          value={order}
          onChange={setOrder}
        />
      </WorkBar>
      <WindowedList ref={list} items={found} itemKey={(client) => client.id} keepKey={openId} underBar>
        {({ id, name, phone, status }, place) => (
          <ListRow
            id={id}
            leading={
              <>
                <Checkbox
                  aria-label={name}
                  checked={selected.includes(id)}
                  onChange={() => setSelected(toggled(selected, id))}
                />
                <Avatar name={name} active={id === openId} className="narrow:hidden" />
              </>
            }
            title={name}
            text={phone}
            tint={statusTint(status)}
            edge={place % 5 === 2 ? 'orange' : undefined}
            selected={selected.includes(id)}
            open={id === openId}
            onClick={() => setOpenId(id === openId ? null : id)}
            details={
              <div className="p-4">
                <MeetingFields />
              </div>
            }
          >
            <StatusBadge status={status} />
            <IconButton label="Przypnij" icon={Pin} size="sm" idle />
          </ListRow>
        )}
      </WindowedList>
    </div>
  )
}
