import { Loading } from '@/ui/Loading'

export function LoadingFallback() {
  return <Loading className="h-dvh" />
}
