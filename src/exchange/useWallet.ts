import { useCallback, useEffect, useState } from 'react'
import { usePageVisible } from '@/ui/usePageVisible'
import { getAgentMarketBalanceRozbicie, type Wallet } from './hubService'

const refreshMs = 10_000

/** The wallet, read again every ten seconds while somebody looks. Without an answer the last figures stay. */
export function useWallet(knownBalance = 0): { wallet: Wallet; readWallet: () => Promise<void> } {
  const [wallet, setWallet] = useState<Wallet>({
    ...{ saldo: knownBalance, wlasne: knownBalance },
    ...{ premia: 0, wydano: 0, zarobiono: 0 },
  })
  const isVisible = usePageVisible()
  const readWallet = useCallback(async () => {
    const read = await getAgentMarketBalanceRozbicie()
    setWallet((last) => (read.error ? { ...last, error: read.error } : read))
  }, [])
  useEffect(() => {
    if (!isVisible) return
    const read = () => void readWallet()
    const first = setTimeout(read)
    const timer = setInterval(read, refreshMs)
    return () => {
      clearTimeout(first)
      clearInterval(timer)
    }
  }, [isVisible, readWallet])
  return { wallet, readWallet }
}
