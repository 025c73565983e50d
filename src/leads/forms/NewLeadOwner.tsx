import { possibleOwners } from '@/core/leads/leadAccess'
import { namesAmong } from '@/core/people/people'
import { Badge } from '@/ui/Badge'
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { type LeadAdder, mayChooseOwner, ownerOfNewLead } from './addLead'

interface Props {
  adder: LeadAdder
  agentEmail: string
  onChange: (agentEmail: string) => void
}

export function NewLeadOwner({ adder, agentEmail, onChange }: Props) {
  const { t } = useText('addLead')
  const owner = ownerOfNewLead(adder, { agentEmail })

  if (!mayChooseOwner(adder)) {
    return (
      <Field label={t('clientManager')} actions={<Badge>{t('automatic')}</Badge>}>
        <TextInput readOnly tabIndex={-1} value={owner} />
      </Field>
    )
  }

  const waitingRoom = { value: '', label: t('waitingRoom'), disabled: !adder.adminMode }
  const people = possibleOwners(adder.allUsersDisplayList)
  const nameOf = namesAmong(people)
  const agents = people.map((agent) => ({ value: agent.email, label: nameOf(agent) }))
  return (
    <Field label={t('clientManager')}>
      <Select options={[waitingRoom, ...agents]} value={owner} placeholder={owner} onChange={onChange} />
    </Field>
  )
}
