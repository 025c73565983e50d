import { Lock, Users } from 'lucide-react'
import { useEffect, useState } from 'react'
import { type BlokadaKalendarza, opisBlokady } from '@/core/time/calendarBlocks'
import type { SessionUser } from '@/core/records/user'
import { errorMessage } from '@/core/texts/userError'
import { type KsiazkaAdresowa, pobierzKsiazkeAdresowa } from '@/platform/orgChat'
import { Checkbox } from '@/ui/Checkbox'
import { Count } from '@/ui/Count'
import { toggled } from '@/ui/option'
import { SearchInput } from '@/ui/SearchInput'
import { Section } from '@/ui/Section'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { useLatest } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { type Colleague, type Invitee, type InviteeFilter, inviteesOf, matchesInviteeFilter } from './invitees'

interface Choice {
  wybrani: readonly string[]
  onZmiana: (emails: string[]) => void
  /** What keeps this person from being invited at the entry's time. */
  blokadaOsoby: (email: string) => BlokadaKalendarza | undefined
}

interface Props extends Choice {
  user: Pick<SessionUser, 'uid' | 'email' | 'strukturaId'>
  /** In whose calendar the entry stands. */
  owner: string
  zespolBiura: readonly Colleague[]
}

const roleFilters = ['wszyscy', 'menadzerowie', 'agenci'] as const

/** Null outside a structure, and until the book has come. */
function useStructureBook({ uid, strukturaId }: Props['user']): KsiazkaAdresowa | null {
  const [book, setBook] = useState<KsiazkaAdresowa | null>(null)
  const latest = useLatest()

  useEffect(() => {
    if (!strukturaId) return
    latest(pobierzKsiazkeAdresowa(uid)).then(setBook, (error: unknown) =>
      console.warn('[Zaproszenia] książka struktury:', errorMessage(error)),
    )
  }, [uid, strukturaId, latest])

  return book?.tryb === 'struktura' ? book : null
}

/** The colleagues to invite to a calendar entry. */
export function WyborUczestnikow({ user, owner, zespolBiura, ...choice }: Props) {
  const { t } = useText()
  const { t: text } = useText('sek.WyborUczestnikow')
  const [filter, setFilter] = useState<InviteeFilter>({ search: '', orgId: '', role: 'wszyscy' })
  const book = useStructureBook(user)

  const people = inviteesOf(owner, zespolBiura, book)
  const officeNames = new Map(people.map(({ orgId, office }) => [orgId, office || orgId]))
  const offices = [...officeNames].map(([value, label]) => ({ value, label }))
  const roleNames = { wszyscy: text('wszyscy'), menadzerowie: text('menadzerowie'), agenci: text('agenci') }

  return (
    <div className="panel px-3">
      <Section
        title={book ? text('zaprosZeStruktury') : t('app.calendarInviteTeam')}
        icon={Users}
        badge={<Count value={choice.wybrani.length} tone="accent" />}
      >
        {people.length === 0 ? (
          <p className="text-sm text-muted">{t('app.calendarNoTeam')}</p>
        ) : (
          <div className="space-y-3">
            <div className="flex flex-wrap gap-2">
              <SearchInput
                className="flex-1 basis-44"
                placeholder={text('szukaj')}
                value={filter.search}
                onChange={(search) => setFilter({ ...filter, search })}
                onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
              />
              <Segments
                options={roleFilters.map((role) => ({ value: role, label: roleNames[role] }))}
                value={filter.role}
                onChange={(role) => setFilter({ ...filter, role })}
              />
              {offices.length > 1 && (
                <Select
                  size="md"
                  label={text('wszystkieBiura')}
                  options={[{ value: '', label: text('wszystkieBiura') }, ...offices]}
                  value={filter.orgId}
                  onChange={(orgId) => setFilter({ ...filter, orgId })}
                />
              )}
            </div>
            <InviteeList
              people={people.filter((person) => matchesInviteeFilter(person, filter))}
              showsOffices={offices.length > 1}
              {...choice}
            />
          </div>
        )}
      </Section>
    </div>
  )
}

function InviteeList({
  people,
  showsOffices,
  wybrani,
  onZmiana,
  blokadaOsoby,
}: Choice & { people: Invitee[]; showsOffices: boolean }) {
  const { t } = useText()
  const { t: text } = useText('sek.WyborUczestnikow')
  if (people.length === 0) return <p className="text-sm text-muted">{text('nikogo')}</p>

  const rows = people.map((person) => ({ ...person, block: blokadaOsoby(person.email) }))
  const invitable = rows.filter(({ block }) => !block).map(({ email }) => email)

  function inviteAll(isInvited: boolean) {
    onZmiana(
      isInvited ? [...new Set([...wybrani, ...invitable])] : wybrani.filter((email) => !invitable.includes(email)),
    )
  }

  function detailOf({ office, isDirector, isManager }: Invitee): string {
    const position = isDirector ? text('dyrektor') : isManager && text('menadzer')
    return [showsOffices && office, position].filter(Boolean).join(' · ')
  }

  return (
    <div className="-m-1 flex max-h-56 flex-col overflow-y-auto p-1 not-touch:gap-2">
      {invitable.length > 0 && (
        <Checkbox
          className="font-medium"
          label={text('zaprosWszystkichZListy', { n: invitable.length })}
          checked={invitable.every((email) => wybrani.includes(email))}
          onChange={inviteAll}
        />
      )}
      {rows.map(({ block, ...person }) => (
        <Checkbox
          key={person.email}
          label={
            <span title={opisBlokady(block)} className="flex flex-wrap items-center gap-x-2">
              <span className={block && 'text-muted'}>{person.name}</span>{' '}
              <span className="caption flex items-center gap-1">
                {block && <Lock size={12} />}
                {block ? t('blokadyKalendarza.niePrzyjmuje') : detailOf(person)}
              </span>
            </span>
          }
          checked={wybrani.includes(person.email)}
          disabled={!!block && !wybrani.includes(person.email)}
          onChange={() => onZmiana(toggled(wybrani, person.email))}
        />
      ))}
    </div>
  )
}
