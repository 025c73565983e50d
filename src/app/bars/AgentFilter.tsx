import { Building2, ChevronDown } from 'lucide-react'
import { getAgentColor, nazwaLubEmail } from '@/core/people/people'
import { Button } from '@/ui/Button'
import { Dot } from '@/ui/Dot'
import { Menu } from '@/ui/Menu'
import { useText } from '@/ui/useText'

export interface AgentFilterProps {
  agents: readonly { email: string; name?: string }[]
  /** "all", "unassigned" or an agent's e-mail. */
  selected: string
  onSelect: (filter: string) => void
}

const wholeOffice = 'all'
const withoutAdviser = 'unassigned'

/** Whose clients a manager looks at. */
export function AgentFilter({ agents, selected, onSelect, className }: AgentFilterProps & { className: string }) {
  const { t } = useText('app')
  const { t: ofList } = useText('sek.GornyPasekListy')
  const isWholeOffice = selected === wholeOffice
  const agentName = agents.find(({ email }) => email === selected)?.name || selected
  const name = isWholeOffice ? t('wholeOffice') : selected === withoutAdviser ? ofList('nieprzypisani') : agentName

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
          label: ofList('nieprzypisani'),
          checked: selected === withoutAdviser,
          onSelect: () => onSelect(withoutAdviser),
        },
        'divider',
        ...agents.map((agent) => ({
          label: nazwaLubEmail(agent),
          dot: getAgentColor(agent.email),
          checked: agent.email === selected,
          onSelect: () => onSelect(agent.email),
        })),
      ]}
    />
  )
}
