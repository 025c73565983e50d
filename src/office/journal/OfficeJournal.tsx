import {
  CalendarClock,
  ChevronLeft,
  ChevronRight,
  ListChecks,
  Mail,
  MessageCircleQuestion,
  NotebookText,
  Phone,
  PhoneIncoming,
  RefreshCw,
} from 'lucide-react'
import { Fragment, useState } from 'react'
import { searched, searchTest } from '@/ui/nameSearch'
import { buildPeopleDirectory } from '@/core/people/people'
import type { Lead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { addDaysIso, mondayOfWeek } from '@/core/time/days'
import { formatRecentTime, formatTimeWarsaw } from '@/core/time/formatDates'
import { localDateKey, warsawDate } from '@/core/time/today'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { SearchInput } from '@/ui/SearchInput'
import type { Tone } from '@/ui/tones'
import { useShownDay } from '@/ui/useShownDay'
import { useQuotes, useText } from '@/ui/useText'
import { useReading } from '../useReading'
import { journalEntries, type JournalEntry, type JournalKind } from './journalEntries'
import { readJournal } from './readJournal'

interface Props {
  user: OfficePerson
  orgId: string
  /** The adviser's side, else an assistant's. */
  isBoss?: boolean
  coworkers?: readonly { email: string; name?: string }[]
  delegations?: readonly Delegation[]
  /** They name the calls' clients. */
  leads: readonly Lead[]
}

const journalKinds: Record<JournalKind, { icon: Icon; tone: Tone; label: string }> = {
  call: { icon: Phone, tone: 'success', label: 'sek.OfficeJournal.filtrRozmowy' },
  request: { icon: MessageCircleQuestion, tone: 'accent', label: 'sek.OfficeJournal.filtrSprawy' },
  task: { icon: ListChecks, tone: 'info', label: 'sek.OfficeJournal.filtrZlecenia' },
  inbound: { icon: PhoneIncoming, tone: 'neutral', label: 'sek.OfficeJournal.filtrPrzychodzace' },
  mail: { icon: Mail, tone: 'teal', label: 'sek.OfficeJournal.filtrMaile' },
  deadline: { icon: CalendarClock, tone: 'warning', label: 'sek.OfficeJournal.filtrTerminy' },
}

const firstPortion = 40
const nextPortion = 60

/** All that passed between an adviser and his secretariat, a week at a time. Nobody writes into it. */
export function OfficeJournal({ user, orgId, isBoss = true, coworkers = [], delegations = [], leads }: Props) {
  const { t } = useText()
  const thisWeek = mondayOfWeek(localDateKey())
  const [monday, setMonday] = useShownDay(thisWeek)
  const [kind, setKind] = useState<JournalKind | 'all'>('all')
  const [search, setSearch] = useState('')
  const [limit, setLimit] = useState(firstPortion)
  const reading = useReading(`${user.uid} ${orgId} ${isBoss} ${monday}`, () =>
    readJournal(db, { user, orgId, isBoss }, monday),
  )
  const entries = reading.report
    ? journalEntries(reading.report, buildPeopleDirectory(coworkers, delegations), leads)
    : []

  const isFound = searchTest(search)
  const found = entries
    .filter((entry) => kind === 'all' || entry.kind === kind)
    .filter(({ title, detail, answer, who, lead }) => isFound(searched([title, detail, answer, who, lead])))
  const shown = found.slice(0, limit)
  const week = weekLabel(monday, thisWeek, t)

  return (
    <Card
      flush
      icon={NotebookText}
      title={t('sek.OfficeJournal.dziennikBiuraCoSieDzialo')}
      text={`${entries.length} ${t('sek.OfficeJournal.zdarzen')}`}
      actions={
        <>
          <IconButton
            label={t('sek.OfficeJournal.poprzedniTydzien')}
            icon={ChevronLeft}
            onClick={() => setMonday(addDaysIso(monday, -7))}
          />
          <Button onClick={() => setMonday(thisWeek)}>{week}</Button>
          <IconButton
            label={t('sek.OfficeJournal.nastepnyTydzien')}
            icon={ChevronRight}
            disabled={monday >= thisWeek}
            onClick={() => setMonday(addDaysIso(monday, 7))}
          />
          <IconButton
            label={t('sek.OfficeJournal.pobierzNajnowszeZdarzenia')}
            icon={RefreshCw}
            busy={reading.loading}
            onClick={reading.readAgain}
          />
        </>
      }
    >
      <div className="flex flex-wrap items-center justify-between gap-2 px-4 pb-3 narrow:px-3">
        <ChipGroup
          inOneRow
          label={t('sek.OfficeJournal.dziennikBiuraCoSieDzialo')}
          options={[
            { value: 'all', label: t('sek.OfficeJournal.filtrWszystko') },
            ...Object.entries(journalKinds).map(([value, { label, icon }]) => ({
              value: value as JournalKind,
              label: t(label),
              icon,
            })),
          ]}
          value={kind}
          onChange={setKind}
        />
        <SearchInput
          className="@2xl/area:w-60"
          placeholder={t('sek.OfficeJournal.szukajWDzienniku')}
          value={search}
          onChange={setSearch}
        />
      </div>
      {reading.loading && <Loading text={t('sek.OfficeJournal.zbieramZdarzenia')} />}
      {reading.hasFailed && <LoadFailed onRetry={reading.readAgain} />}
      {reading.report && found.length === 0 && (
        <EmptyState
          icon={NotebookText}
          title={
            search.trim()
              ? t('sek.OfficeJournal.nicNieZnaleziono')
              : t('sek.OfficeJournal.wTymTygodniuNicSieNie', { etykietaTygodnia: week })
          }
          text={t('sek.OfficeJournal.wpisyPojawiajaSieSameZRozmow')}
          className="border-t"
        />
      )}
      <ol>
        {shown.map((entry, place) => (
          <Fragment key={entry.id}>
            {dayOf(entry) !== dayOf(shown[place - 1]) && (
              <li className="border-t bg-fill px-4 py-1.5 text-sm font-semibold narrow:px-3">{dayName(entry)}</li>
            )}
            <JournalRow entry={entry} />
          </Fragment>
        ))}
      </ol>
      {found.length > limit && (
        <div className="border-t p-3 text-center">
          <Button onClick={() => setLimit(limit + nextPortion)}>
            {t('sek.OfficeJournal.pokazWczesniejsze')}
            {found.length - limit})
          </Button>
        </div>
      )}
    </Card>
  )
}

const dayOf = (entry: JournalEntry | undefined) => entry && warsawDate(entry.at)

function dayName({ at }: JournalEntry): string {
  return formatRecentTime(at).replace(formatTimeWarsaw(at), '').trim() || warsawDate(at)
}

function weekLabel(monday: string, thisWeek: string, t: (key: string) => string): string {
  if (monday === thisWeek) return t('sek.OfficeJournal.tenTydzien')
  if (monday === addDaysIso(thisWeek, -7)) return t('sek.OfficeJournal.poprzedniTydzien')
  const short = (day: string) => `${Number(day.slice(8))}.${day.slice(5, 7)}`
  return `${short(monday)} – ${short(addDaysIso(monday, 6))}`
}

function JournalRow({ entry }: { entry: JournalEntry }) {
  const { t } = useText()
  const quoted = useQuotes()
  const { kind, at, title, detail, who, lead, answer, closing } = entry
  const { icon, tone, label } = journalKinds[kind]
  return (
    <li className={classes('flex gap-3 border-t px-4 py-2 narrow:px-3', closing && 'bg-accent-soft/30')}>
      <time className="num min-w-10 flex-none pt-0.5 text-sm whitespace-nowrap text-muted">{formatTimeWarsaw(at)}</time>
      <div className="min-w-0 flex-1">
        <p className="flex items-start gap-2">
          <Badge tone={tone} icon={icon}>
            {t(label)}
          </Badge>
          <span className="line-clamp-1 narrow:line-clamp-3 min-w-0 font-medium wrap-anywhere">{title}</span>
        </p>
        <p className="text-sm wrap-anywhere text-muted">
          <span className={closing ? 'font-semibold text-soft' : undefined}>{detail}</span>
          {[lead, who].filter(Boolean).map((text) => ` · ${text}`)}
        </p>
        {answer && <p className="text-sm wrap-anywhere text-soft italic">{quoted(answer)}</p>}
      </div>
    </li>
  )
}
