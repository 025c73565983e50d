import { ExchangeConsole } from '@/exchange/console/ExchangeConsole'
import type { BinderProps } from '../../root'

export default function Exchange({ root }: BinderProps) {
  return <ExchangeConsole requestConfirm={root.requestConfirm} />
}
