import { OsintLabModal } from '@/leads/research/OsintLabModal'
import type { BinderProps } from '../root'

export default function Research({ root }: BinderProps) {
  const { isTestOsintLoading, testOsintResult, setIsTestOsintModalOpen } = root

  return (
    <OsintLabModal
      isLoading={isTestOsintLoading}
      result={testOsintResult}
      onClose={() => setIsTestOsintModalOpen(false)}
    />
  )
}
