import { AiReportView } from '@/ui/AiReportView'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { Loading } from '@/ui/Loading'
import { useText } from '@/ui/useText'

interface Props {
  isLoading: boolean
  /** The report, or the reason why there is none. */
  result: string
  onClose: () => void
}

export function OsintLabModal({ isLoading, result, onClose }: Props) {
  const { t } = useText()

  return (
    <Dialog
      size="lg"
      title={t('app.osintLabTitle')}
      subtitle={t('app.osintEngineAgentLabel')}
      onClose={onClose}
      footer={
        <Button size="lg" onClick={onClose}>
          {t('common.close')}
        </Button>
      }
    >
      {isLoading ? (
        <Loading text={t('app.osintSearching')} />
      ) : (
        <AiReportView content={result || t('app.osintNoResults')} />
      )}
    </Dialog>
  )
}
