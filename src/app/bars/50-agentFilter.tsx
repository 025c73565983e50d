import { watch } from '../navigation/trail'
import type { BinderProps } from '../root'
import { AgentFilterBar } from './AgentFilterBar'

export default function AgentFilter({ root }: BinderProps) {
  const { allUsersDisplayList, selectedAgentFilter, setTrail } = root
  return (
    <AgentFilterBar
      agents={allUsersDisplayList}
      selected={selectedAgentFilter}
      onSelect={(agent) => setTrail(watch(agent))}
    />
  )
}
