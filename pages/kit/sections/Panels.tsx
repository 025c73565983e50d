/*
 * Shows a client profile card beside a tabbed table. The chosen tab decides what the table gets:
 * the policy rows, no rows, or no rows with the loading flag. The sort direction is kept
 * separately, so it survives a change of tab. Rows, columns and tabs are constants; the component
 * merely picks and reverses them.
 */
import { Pencil, Phone } from 'lucide-react'
import { useState } from 'react'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { CopyButton } from '@/ui/CopyButton'
import { Count } from '@/ui/Count'
import { ExpandableText } from '@/ui/ExpandableText'
import { Fact } from '@/ui/Fact'
import { IconButton } from '@/ui/IconButton'
import { Section } from '@/ui/Section'
import { type Column, Table } from '@/ui/Table'
import { Tabs } from '@/ui/Tabs'

/**
 * Must be listed by ascending end date, because the component never compares dates and simply
 * reverses this order. The ending flag is stored with the row and isn't worked out from the date.
 */
const policies = [
  { product: 'Mienie firmy', number: 'PL-2025-118203', end: '2026-09-18', premium: '2 960,50', ending: true },
  { product: 'OC/AC flota', number: 'PL-2026-004417', end: '2026-10-02', premium: '1 480,00', ending: false },
  { product: 'Życie i zdrowie', number: 'PL-2024-090551', end: '2027-03-31', premium: '312,00', ending: false },
]

/**
 * Totals are fixed text, not sums: 2 960,50 + 1 480,00 + 312,00 gives the 4 752,50 below, and has
 * to be updated by hand when a row changes. Only the end date column has a sortKey.
 */
const columns: Column<(typeof policies)[number]>[] = [
  { header: 'Produkt', cell: ({ product }) => <b>{product}</b>, total: 'Razem' },
  { header: 'Numer', cell: ({ number }) => <span className="date text-muted">{number}</span> },
  { header: 'Koniec ochrony', sortKey: 'end', cell: ({ end }) => <span className="date">{end}</span> },
  { header: 'Składka (PLN)', align: 'right', cell: ({ premium }) => premium, total: '4 752,50' },
  {
    header: 'Stan',
    cell: ({ ending }) => <Badge tone={ending ? 'warning' : 'success'}>{ending ? 'Wygasa' : 'Aktywna'}</Badge>,
  },
]

/**
 * The values 'policies' and 'loading' are compared by name in Panels, so renaming one here must be
 * done there too. 'empty' matches neither test and so gives a table with no rows that isn't
 * loading.
 */
const tabs = [
  { value: 'policies', label: 'Polisy', count: policies.length },
  { value: 'empty', label: 'Szkody' },
  { value: 'loading', label: 'Dokumenty' },
]

export default function Panels() {
  const [tab, setTab] = useState('policies')
  const [descending, setDescending] = useState(false)
  // toReversed returns a new array. An in-place reverse would alter the shared constant, and the
  // order would then flip again on later renders. Descending puts 2027-03-31 first, ascending
  // 2026-09-18.
  const sorted = descending ? policies.toReversed() : policies

  // The sort key passed to the table is always 'end', the one sortable column, so onSort needs no
  // argument and just flips the direction. The second Fact has no children, which shows a missing
  // address.
  return (
    <div className="grid items-start gap-3 @3xl/area:grid-cols-[1fr_2fr]">
      <Card title="Profil Klienta" actions={<IconButton label="Edytuj" icon={Pencil} size="sm" />} className="pb-0">
        <Fact
          label="Telefon"
          actions={
            <>
              <CopyButton text="604771358" />
              <IconButton label="Zadzwoń" icon={Phone} />
            </>
          }
        >
          604 771 358
        </Fact>
        <Fact label="Adres" />
        <Section title="Analiza potrzeb" defaultOpen badge={<Badge tone="warning">Do uzupełnienia</Badge>}>
          <ExpandableText
            lines={2}
            text={'Klientka porównuje dwie oferty i prosi o wariant z assistance na całą Europę. '.repeat(3)}
          />
        </Section>
        <Section title="Szkody" badge={<Count value={1} />}>
          Zalanie lokalu, 14.09.2026
        </Section>
      </Card>
      <Card flush>
        <Tabs className="px-4" options={tabs} value={tab} onChange={setTab} />
        <Table
          columns={columns}
          rows={tab === 'policies' ? sorted : []}
          loading={tab === 'loading'}
          sort={{ key: 'end', descending }}
          onSort={() => setDescending(!descending)}
        />
      </Card>
    </div>
  )
}
