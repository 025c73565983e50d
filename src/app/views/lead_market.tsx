import { AgentMarketplace } from '@/exchange/market/AgentMarketplace'
import type { BinderProps } from '../root'

export default function LeadMarket({ root }: BinderProps) {
  const { user, setAiToast, handleViewChange } = root
  return <AgentMarketplace user={user} setAiToast={setAiToast} onOpenMyMarket={() => handleViewChange('my_market')} />
}
