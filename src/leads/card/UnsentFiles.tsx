import { useEffect, useEffectEvent, useState } from 'react'
import { forgetFile, hearEndedSendings, type KeptFile, unsentFiles } from '@/platform/keptFiles'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { useLatest } from '@/ui/useLive'
import { useText } from '@/ui/useText'

/** Files of this client whose sending has broken off, also on an earlier page. */
export function useUnsentFiles(subject: string, onFound: () => void) {
  const [files, setFiles] = useState<readonly KeptFile[]>([])
  const latest = useLatest()
  const show = useEffectEvent((found: readonly KeptFile[]) => {
    setFiles(found)
    // Once for each: any other sending that ends brings him here, too, and he may have folded them away.
    if (found.some(({ id }) => files.every((known) => known.id !== id))) onFound()
  })
  useEffect(() => {
    const read = () => void latest(unsentFiles(subject)).then((found) => show(found))
    read()
    return hearEndedSendings(read)
  }, [subject, latest])

  function drop(file: KeptFile) {
    void forgetFile(file)
    setFiles((old) => old.filter((other) => other !== file))
  }
  return { files, drop }
}

interface Props extends ReturnType<typeof useUnsentFiles> {
  isSending: boolean
  onSend: (file: KeptFile) => unknown
}

export function UnsentFiles({ files, drop, isSending, onSend }: Props) {
  const { t } = useText()
  return files.map((kept) => (
    <Banner
      key={kept.id}
      tone="warning"
      className="mb-2"
      action={
        <div className="flex gap-3">
          <Button size="sm" variant="danger-quiet" disabled={isSending} onClick={() => drop(kept)}>
            {t('common.delete')}
          </Button>
          <Button size="sm" busy={isSending} onClick={() => onSend(kept)}>
            {t('kit.retry')}
          </Button>
        </div>
      }
    >
      {t('leadCard.fileNotSent', { name: kept.file.name })}
    </Banner>
  ))
}
