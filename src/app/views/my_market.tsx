import { MyMarketDashboard } from '@/exchange/myMarket/MyMarketDashboard'
import type { BinderProps } from '../root'

export default function MyMarket({ root }: BinderProps) {
  const { user, setAiToast, requestConfirm, setForgetLead, handleViewChange } = root
  return (
    <MyMarketDashboard
      user={user}
      setAiToast={setAiToast}
      requestConfirm={requestConfirm}
      onForget={setForgetLead}
      onBack={() => handleViewChange('lead_market')}
    />
  )
}
