import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from './Button'
import { EmptyState } from './EmptyState'
import { useText } from './useText'

interface Props {
  title?: string
  text?: ReactNode
  onRetry?: () => unknown
  className?: string
}

export function LoadFailed({ title, text, onRetry, className }: Props) {
  const { t } = useText('kit')
  return (
    <div role="alert" className={className}>
      <EmptyState
        icon={TriangleAlert}
        title={title ?? t('loadFailed')}
        text={text}
        action={onRetry && <Button onClick={() => onRetry()}>{t('retry')}</Button>}
      />
    </div>
  )
}
