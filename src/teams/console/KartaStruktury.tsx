import { Building2, Crown, Plus, Trash2, X } from 'lucide-react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { officeName } from '@/core/people/officeName'
import { nazwaLubEmail, peopleToChoose } from '@/core/people/people'
import { isRealOfficeId } from '@/core/people/roles'
import type { Organization, Struktura } from '@/core/records/organization'
import type { Coworker } from '@/core/records/user'
import { withColon } from '@/core/texts/text'
import { setAiToast } from '@/ui/aiToast'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Combobox } from '@/ui/Combobox'
import { IconButton } from '@/ui/IconButton'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { EdytorPolitykiStruktury } from '../policy/EdytorPolitykiStruktury'
import { structureFailure, wywolajAgenciStruktury } from '../structureCalls'

interface Props {
  structure: Stored<Struktura>
  /** The owner's. */
  email: string
  people: readonly Coworker[]
  offices: readonly Stored<Organization>[]
  requestConfirm: RequestConfirm
}

export function KartaStruktury({ structure, email, people, offices, requestConfirm }: Props) {
  const { t } = useText('struktura')
  const officeById = new Map(offices.map((office) => [office.id, office]))
  const members = [...new Set([...structure.biura, structure.biuroDyrektora ?? ''])].filter(Boolean)
  const nameOf = (orgId: string) => {
    const office = officeById.get(orgId)
    return office ? officeName(office) : `${t('unknownOffice')} (${orgId})`
  }
  const directors = people.filter(({ strukturaId }) => strukturaId === structure.id)
  const accountsIn = (orgId: string) => people.filter((person) => person.orgId === orgId).length

  const change = async (akcja: string, fields: object = {}) => {
    try {
      await wywolajAgenciStruktury(akcja, structure.id, fields)
    } catch (error) {
      setAiToast({ type: 'error', message: `${t('actionError')} ${structureFailure(error)}` })
    }
  }
  const askFirst = (question: string, akcja: string, fields?: object) =>
    requestConfirm(question, () => change(akcja, fields), 'danger')

  const free = offices.filter(({ id, strukturaId }) => isRealOfficeId(id) && !strukturaId && !members.includes(id))

  return (
    <div>
      <Card
        title={structure.nazwa}
        text={t('accountsTotal', { n: members.reduce((sum, orgId) => sum + accountsIn(orgId), 0) })}
        actions={
          <Button
            icon={Trash2}
            variant="danger-quiet"
            onClick={() => askFirst(`${t('deleteConfirm')} ${structure.nazwa}?`, 'usun')}
          >
            {t('deleteStructure')}
          </Button>
        }
      >
        <div className="grid grid-cols-2 gap-6 narrow:grid-cols-1">
          <section>
            <h3 className="font-medium">{t('offices')}</h3>
            {members.length === 0 && <p className="text-sm text-muted">{t('noOffices')}</p>}
            <ul className="mb-2 divide-y">
              {members.map((orgId) => (
                <li key={orgId} className="flex items-center gap-2 py-1.5">
                  <Building2 size={16} className="text-muted" />
                  <span className="min-w-0 flex-1">
                    {nameOf(orgId)}{' '}
                    {orgId === structure.biuroDyrektora && <Badge tone="accent">{t('ownOffice')}</Badge>}
                    <span className="caption block">{t('accountsInOffice', { n: accountsIn(orgId) })}</span>
                  </span>
                  <IconButton
                    idle
                    icon={X}
                    label={`${withColon(t('removeOffice'))} ${nameOf(orgId)}`}
                    onClick={() => askFirst(`${t('removeOfficeConfirm')} ${nameOf(orgId)}?`, 'usunBiuro', { orgId })}
                  />
                </li>
              ))}
            </ul>
            <Adder
              label={t('chooseOffice')}
              button={t('addOffice')}
              options={free.map((office) => ({ value: office.id, label: officeName(office), hint: office.id }))}
              onAdd={(orgId) => change('dodajBiuro', { orgId })}
            />
          </section>
          <section>
            <h3 className="font-medium">{t('directors')}</h3>
            {directors.length === 0 && <p className="text-sm text-muted">{t('noDirectors')}</p>}
            <ul className="mb-2 divide-y">
              {directors.map((director) => (
                <li key={director.uid} className="flex items-center gap-2 py-1.5">
                  <Avatar name={nazwaLubEmail(director)} />
                  <span className="min-w-0 flex-1">
                    {nazwaLubEmail(director)}
                    <span className="caption block wrap-anywhere">{director.email}</span>
                  </span>
                  <IconButton
                    idle
                    icon={X}
                    label={`${withColon(t('removeDirector'))} ${nazwaLubEmail(director)}`}
                    onClick={() =>
                      askFirst(`${t('removeDirectorConfirm')} ${nazwaLubEmail(director)}?`, 'usunDyrektora', {
                        uid: director.uid,
                      })
                    }
                  />
                </li>
              ))}
            </ul>
            <Adder
              label={t('directorEmail')}
              button={t('setDirector')}
              icon="director"
              options={peopleToChoose(people)
                .filter(({ strukturaId }) => !strukturaId)
                .map((person) => ({ value: person.email, label: nazwaLubEmail(person), hint: person.email }))}
              onAdd={(director) => change('ustawDyrektora', { email: director })}
            />
            <p className="caption mt-2">{t('syncNote')}</p>
          </section>
        </div>
      </Card>
      <Section title={`${structure.nazwa}: ${t('policyTitle')}`}>
        <EdytorPolitykiStruktury
          strukturaId={structure.id}
          polityka={structure.polityka}
          email={email}
          biura={members.map((orgId) => ({ orgId, nazwa: nameOf(orgId), org: officeById.get(orgId) ?? null }))}
        />
      </Section>
    </div>
  )
}

interface AdderProps {
  label: string
  button: string
  icon?: 'director'
  options: { value: string; label: string; hint: string }[]
  onAdd: (value: string) => Promise<void>
}

function Adder({ label, button, icon, options, onAdd }: AdderProps) {
  const [chosen, setChosen] = useState('')

  async function add() {
    await onAdd(chosen)
    setChosen('')
  }

  return (
    <div className="flex items-center gap-2">
      <div className="min-w-0 flex-1">
        <Combobox size="md" label={label} placeholder={label} options={options} value={chosen} onChange={setChosen} />
      </div>
      <Button icon={icon ? Crown : Plus} disabled={!chosen} onClick={add}>
        {button}
      </Button>
    </div>
  )
}
