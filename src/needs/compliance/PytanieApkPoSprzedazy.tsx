import { ClipboardList } from 'lucide-react'
import type { ApkUst } from '@/core/leads/needsState'
import type { Lead } from '@/core/records/lead'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'
import { nowyDrukTU } from '../drukTU'
import { saveInsurerMark } from './saveInsurerMark'

interface Props {
  lead: Lead
  ust: ApkUst
  user: { email: string }
  onPrzygotuj: (lead: Lead) => void
  onClose: () => void
}

/** Right after a sale without a fresh needs analysis. */
export function PytanieApkPoSprzedazy({ lead, ust, user, onPrzygotuj, onClose }: Props) {
  const { t } = useText('sek.Apk')

  async function markAsMade() {
    if (await saveInsurerMark(lead.id, nowyDrukTU(null, user.email))) onClose()
  }

  function prepare() {
    onClose()
    onPrzygotuj(lead)
  }

  return (
    <Dialog size="sm" icon={ClipboardList} title={t('analizaPotrzebKlienta')} onClose={onClose}>
      <p>
        <strong>{lead.name || t('tenKlient')}</strong> {t('nieMaAktualnejAnalizyPotrzebApk')}
      </p>
      <div className="flex flex-col gap-2">
        <Button variant="primary" size="lg" block onClick={prepare}>
          {t('przygotujAnalizeTeraz')}
        </Button>
        {ust.uznajDrukTU && (
          <Button size="lg" block onClick={markAsMade}>
            {t('apkZrobionaUTowarzystwa')}
          </Button>
        )}
        <Button variant="ghost" size="lg" block onClick={onClose}>
          {t('pozniej')}
        </Button>
      </div>
    </Dialog>
  )
}
