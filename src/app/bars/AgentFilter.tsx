import { Building2, ChevronDown } from 'lucide-react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { getAgentColor, namesAmong, nameOfChosen, withoutAdviser } from '@/core/people/people'
import { Button } from '@/ui/Button'
import { Dot } from '@/ui/Dot'
import { Menu } from '@/ui/Menu'
import { useText } from '@/ui/useText'

export interface AgentFilterProps {
  agents: readonly { email: string; name?: string }[]
  /** "all", "unassigned" or an agent's e-mail in lower case. */
  selected: string
  onSelect: (filter: string) => void
}

const wholeOffice = 'all'

/** Whose clients a manager looks at. */
export function AgentFilter({ agents, selected, onSelect, className }: AgentFilterProps & { className: string }) {
  const { t } = useText('app')
  const nameOf = namesAmong(agents)
  const isWholeOffice = selected === wholeOffice
  const name = isWholeOffice ? t('wholeOffice') : nameOfChosen(selected, agents)

  return (
    <Menu
      align="start"
      trigger={
        <Button iconEnd={ChevronDown} aria-label={`${t('agentView')} ${name}`} className={className}>
          {isWholeOffice ? <Building2 className="max-md:hidden" /> : <Dot color={getAgentColor(selected)} />}
          <span className="truncate">{name}</span>
        </Button>
      }
      items={[
        { label: t('wholeOffice'), icon: Building2, checked: isWholeOffice, onSelect: () => onSelect(wholeOffice) },
        {
          label: nameOfChosen(withoutAdviser, []),
          checked: selected === withoutAdviser,
          onSelect: () => onSelect(withoutAdviser),
        },
        'divider',
        ...agents.map((agent) => ({
          label: nameOf(agent),
          dot: getAgentColor(agent.email),
          checked: toLowerTrimmed(agent.email) === selected,
          onSelect: () => onSelect(toLowerTrimmed(agent.email)),
        })),
      ]}
    />
  )
}
