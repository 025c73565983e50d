import { Download, Upload } from 'lucide-react'
import { useState } from 'react'
import { errorMessage } from '@/core/userError'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { FileButton } from '@/ui/FileButton'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'
import { withToast } from '../adminCall'
import { onGlobalBackup, readBackup, restoreBackup } from '../backup'
import type { ConsoleProps } from './consoleProps'

export function BackupSection({ requestConfirm }: Pick<ConsoleProps, 'requestConfirm'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [state, setState] = useState('')
  const [share, setShare] = useState<number | null>(null)

  async function download() {
    await withToast(() => onGlobalBackup((section) => setState(t('czytam', { section }))), t('kopiaPobrana'))
    setState('')
  }

  async function restore([file]: readonly File[]) {
    if (!file) return
    try {
      const backup = readBackup(await file.text())
      const count = Object.values(backup).reduce((sum, records) => sum + records.length, 0)
      requestConfirm(t('przywrocPytanie', { n: count }), () => write(backup), 'danger')
    } catch (error) {
      setAiToast({ type: 'error', message: errorMessage(error) })
    }
  }

  async function write(backup: ReturnType<typeof readBackup>) {
    setShare(0)
    await withToast(() => restoreBackup(backup, (done, all) => setShare((100 * done) / all)), t('przywroconoKopie'))
    setShare(null)
  }

  return (
    <>
      <Card title={t('kopia')} text={t('kopiaOpis')}>
        <Button icon={Download} onClick={download}>
          {t('pobierzKopie')}
        </Button>
        {state && <p className="caption mt-2">{state}</p>}
      </Card>
      <Card title={t('przywracanie')} text={t('przywracanieOpis')}>
        <FileButton icon={Upload} accept="application/json,.json" disabled={share !== null} onFiles={restore}>
          {t('wybierzPlikKopii')}
        </FileButton>
        {share !== null && <Progress className="mt-3" value={share} label={t('przywracam')} />}
      </Card>
    </>
  )
}
