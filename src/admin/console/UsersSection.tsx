import { DoorOpen, Lock, LockOpen, MessageCircle, MoveRight, Trash2 } from 'lucide-react'
import { useMemo, useState } from 'react'
import { searched, searchTest } from '@/ui/nameSearch'
import { officeName } from '@/core/people/officeName'
import { nazwaLubEmail } from '@/core/people/people'
import { czyRolaMenadzera, isRealOfficeId, isSuperAdminEmail, noOfficeId, roleLabel } from '@/core/people/roles'
import { guideProgressCollection, dataPath, privateUsersCollection } from '@/core/database/paths'
import type { Coworker, Role } from '@/core/records/user'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { useReading } from '@/office/useReading'
import { db, readDocument } from '@/platform/database'
import { askedToDelete, askedWithLeftBehind } from '@/teams/users/leftBehind'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { Menu } from '@/ui/Menu'
import { toldApart } from '@/ui/option'
import { Pairs } from '@/ui/Pairs'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { type Column, Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { askAdmin, withToast } from '../adminCall'
import type { ConsoleProps } from './consoleProps'

const rowsShown = 100
const roles: readonly Role[] = ['Doradca', 'Manager Zespołu', 'Administrator Biura']

export function UsersSection(props: ConsoleProps) {
  const { people, offices, user } = props
  const { t } = useText('sek.SuperAdminDashboard')
  const [search, setSearch] = useState('')
  const [moved, setMoved] = useState<Coworker | null>(null)
  const [shown, setShown] = useState<Coworker | null>(null)
  const names = useMemo(() => new Map(offices.map((office) => [office.id, officeName(office)])), [offices])
  const officeOf = ({ orgId }: Coworker) => (orgId === noOfficeId ? t('bezBiura') : (names.get(orgId) ?? orgId))

  const found = useMemo(() => {
    const isFound = searchTest(search)
    return people.filter(({ name, email, phone, orgId }) =>
      isFound(searched([name, email, phone, names.get(orgId), orgId], [phone])),
    )
  }, [people, names, search])

  const isProtected = (person: Coworker) =>
    person.isStatic || person.uid === user.uid || isSuperAdminEmail(person.email)

  async function suspend(person: Coworker) {
    const akcja = person.isBlocked ? 'przywroc' : 'zawies'
    const done = person.isBlocked ? t('przywrocono') : t('zawieszono')
    const run = () => withToast(() => askAdmin('adminKonto', { uid: person.uid, akcja }), done)
    if (person.isBlocked) return run()
    const question = t('zawiesicPytanie', { name: nazwaLubEmail(person) })
    props.requestConfirm(await askedWithLeftBehind(question, person.uid), run, 'danger')
  }

  async function remove(person: Coworker) {
    const question = t('usunacPytanie', { name: nazwaLubEmail(person) })
    props.requestConfirm(await askedToDelete(question, person.uid), () => props.onDeleteUser(person), 'danger')
  }

  const columns: Column<Coworker>[] = [
    {
      header: t('osoba'),
      cell: (person) => (
        <div className="flex items-center gap-2.5 py-1.5">
          <Avatar name={person.name} active={person.isOnline} />
          <div className="min-w-0">
            <p className="flex flex-wrap items-center gap-x-2 font-medium">
              {person.name}
              {person.isBlocked && <Badge tone="danger">{t('zawieszone')}</Badge>}
            </p>
            <p className="caption wrap-anywhere">{person.email}</p>
          </div>
        </div>
      ),
    },
    { header: t('biuro'), cell: officeOf },
    {
      header: t('rola'),
      cell: (person) =>
        isProtected(person) ? (
          <Badge>{roleLabel(person.role)}</Badge>
        ) : (
          <Select
            size="sm"
            label={t('rola')}
            options={[...new Set<Role>([...roles, person.role || 'Doradca'])].map((value) => ({
              value,
              label: roleLabel(value),
            }))}
            value={person.role || 'Doradca'}
            onChange={(role) => role === person.role || props.onChangeRole(person, role)}
          />
        ),
    },
    {
      header: t('dzialania'),
      align: 'right',
      cell: (person) => (
        <Menu
          items={[
            { label: t('szczegoly'), onSelect: () => setShown(person) },
            person.uid !== user.uid && {
              label: t('napisz'),
              icon: MessageCircle,
              onSelect: () => props.onWrite(person.email),
            },
            person.uid !== user.uid && {
              label: t('wejdzNaKonto'),
              icon: DoorOpen,
              onSelect: () => void props.onEnterGhostMode(person.email),
            },
            !isProtected(person) && { label: t('przenies'), icon: MoveRight, onSelect: () => setMoved(person) },
            !isProtected(person) && {
              label: person.isBlocked ? t('przywroc') : t('zawies'),
              icon: person.isBlocked ? LockOpen : Lock,
              onSelect: () => void suspend(person),
            },
            !isProtected(person) && {
              label: t('usun'),
              icon: Trash2,
              danger: true,
              onSelect: () => void remove(person),
            },
          ]}
        />
      ),
    },
  ]

  return (
    <Card
      flush
      title={t('konta')}
      count={people.length}
      actions={
        <SearchInput
          className="w-64 narrow:w-full"
          placeholder={t('szukajKonta')}
          value={search}
          onChange={setSearch}
        />
      }
    >
      <Table
        label={t('konta')}
        columns={columns}
        rows={found.slice(0, rowsShown)}
        rowKey={({ uid }) => uid}
        empty={t('nikogoNieMa')}
      />
      {found.length > rowsShown && <p className="caption p-3">{t('pokazanoPierwszych', { n: rowsShown })}</p>}
      {moved && <MoveAccount person={moved} offices={props.offices} onClose={() => setMoved(null)} />}
      {shown && <AccountFacts person={shown} office={officeOf(shown)} onClose={() => setShown(null)} />}
    </Card>
  )
}

function MoveAccount({
  person,
  offices,
  onClose,
}: Pick<ConsoleProps, 'offices'> & { person: Coworker; onClose: () => void }) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [orgId, setOrgId] = useState('')
  const ofPerson = { uid: person.uid, akcja: 'zabiera' }
  const brings = useReading(person.uid, () => askAdmin<{ klienci: number }>('adminKonto', ofPerson))
  const klienci = brings.report?.klienci ?? 0
  const hints = [
    brings.hasFailed && t('nieWiadomoIluPrzejdzie'),
    klienci > 0 ? t('klienciPrzechodza', { n: klienci }) : isRealOfficeId(person.orgId) && t('klienciZostaja'),
    klienci === 0 && isRealOfficeId(person.orgId) && !person.isBlocked && t('prowadziIchDalej'),
    czyRolaMenadzera(person) && t('zostajeMenadzerem'),
  ]

  async function move() {
    const run = () => askAdmin('adminKonto', { uid: person.uid, akcja: 'przenies', orgId })
    if (await withToast(run, t('przeniesiono'))) onClose()
  }

  return (
    <Dialog
      needsConnection
      size="sm"
      title={t('przeniesTytul', { name: nazwaLubEmail(person) })}
      onClose={onClose}
      onSubmit={move}
      submitLabel={t('przenies')}
      submitDisabled={!orgId || brings.loading}
    >
      <Field label={t('doBiura')} hint={hints.filter(Boolean).join(' ')}>
        <Select
          placeholder={t('wybierzBiuro')}
          options={toldApart(
            offices
              // Whoever joined it before his clients could come along is moved there once more.
              .filter(({ id }) => id !== person.orgId || klienci > 0)
              .map((office) => ({ value: office.id, label: officeName(office), hint: office.id })),
          )}
          value={orgId}
          onChange={setOrgId}
        />
      </Field>
    </Dialog>
  )
}

function AccountFacts({ person, office, onClose }: { person: Coworker; office: string; onClose: () => void }) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [secrets, setSecrets] = useState<{ pin: string; steps: number } | null>(null)

  async function load() {
    const [own, guide] = await Promise.all([
      readDocument<{ supportPin?: string }>(db, [privateUsersCollection, person.uid]),
      readDocument<{ watchedSteps?: object }>(db, dataPath(guideProgressCollection, person.uid)),
    ])
    setSecrets({
      pin: own?.supportPin || person.supportPin || '—',
      steps: Object.keys(guide?.watchedSteps ?? {}).length,
    })
  }

  return (
    <Dialog forReading size="sm" title={nazwaLubEmail(person)} onClose={onClose}>
      <Pairs
        pairs={[
          [t('adres'), person.email],
          [t('telefon'), formatPhone(person.phone) || '—'],
          [t('rola'), roleLabel(person.role)],
          [t('biuro'), office],
          [t('stan'), person.isOnline ? t('online') : t('offline')],
          ...(secrets
            ? ([
                [t('pinWsparcia'), secrets.pin],
                [t('krokiPrzewodnika'), String(secrets.steps)],
              ] as const)
            : []),
        ]}
      />
      {!secrets && <Button onClick={() => withToast(load, t('wczytano'))}>{t('pokazPin')}</Button>}
    </Dialog>
  )
}
