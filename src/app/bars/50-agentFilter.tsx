import type { BinderProps } from '../root'
import { AgentFilterBar } from './AgentFilterBar'

export default function AgentFilter({ root }: BinderProps) {
  const { allUsersDisplayList, selectedAgentFilter, setSelectedAgentFilter } = root
  return (
    <AgentFilterBar agents={allUsersDisplayList} selected={selectedAgentFilter} onSelect={setSelectedAgentFilter} />
  )
}
