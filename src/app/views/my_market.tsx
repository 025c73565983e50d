import { MyMarketDashboard } from '@/exchange/myMarket/MyMarketDashboard'
import type { BinderProps } from '../root'

export default function MyMarket({ root }: BinderProps) {
  const { user, setAiToast, requestConfirm, forgetLead, setForgetLead, handleViewChange } = root
  return (
    <MyMarketDashboard
      user={user}
      setAiToast={setAiToast}
      requestConfirm={requestConfirm}
      onForget={setForgetLead}
      forgottenId={forgetLead?.id ?? ''}
      onBack={() => handleViewChange('lead_market')}
    />
  )
}
