import { Eye } from 'lucide-react'
import { useText } from '@/ui/useText'
import { AgentFilter, type AgentFilterProps } from './AgentFilter'

/** For wide screens; on phones the filter stands in the header. */
export function AgentFilterBar(filter: AgentFilterProps) {
  const { t } = useText('app')
  return (
    <div className="flex h-11 flex-none items-center gap-2 border-b bg-fill px-5 text-sm text-muted max-md:hidden">
      <Eye />
      <span aria-hidden>{t('agentView')}</span>
      <AgentFilter {...filter} className="ml-1 max-w-75" />
    </div>
  )
}
