import { UserRoundCog } from 'lucide-react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { isKeptElsewhere, possibleOwners } from '@/core/leads/leadAccess'
import { namesAmong } from '@/core/people/people'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import type { CardProps, CardSection } from '../cardProps'

export default {
  place: 'top',
  order: 20,
  when: ({ lead, viewer }) => viewer.isAdminView && !viewer.isGhostMode && !isKeptElsewhere(lead, viewer.user),
  Component: AgentSelector,
} satisfies CardSection

function AgentSelector({ lead, viewer, actions }: CardProps) {
  const { t } = useText('leadCard')
  const owner = toLowerTrimmed(lead.agentEmail)
  const people = possibleOwners(viewer.coworkers, lead)
  const nameOf = namesAmong(people)
  const agents = people.map((person) => ({
    value: toLowerTrimmed(person.email),
    label: nameOf(person),
  }))

  return (
    <Select
      size="md"
      icon={UserRoundCog}
      label={t('agent')}
      className="@2xl/area:w-72"
      options={[{ value: '', label: t('selectAgent') }, ...agents]}
      value={owner}
      onChange={(email) => email !== owner && actions.updateLeadAgent(lead.id, email)}
    />
  )
}
