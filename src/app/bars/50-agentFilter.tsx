import type { BinderProps } from '../root'
import { watch } from '../state/useTrail'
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
