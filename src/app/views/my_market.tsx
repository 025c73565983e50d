import { MyMarketDashboard } from '@/exchange/myMarket/MyMarketDashboard'
import { db } from '@/platform/database'
import type { BinderProps } from '../root'

export default function MyMarket({ root }: BinderProps) {
  const { user, setAiToast, requestConfirm, handleViewChange } = root
  return (
    <MyMarketDashboard
      db={db}
      user={user}
      setAiToast={setAiToast}
      requestConfirm={requestConfirm}
      onBack={() => handleViewChange('lead_market')}
    />
  )
}
