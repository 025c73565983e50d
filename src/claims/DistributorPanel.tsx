import { IdCard } from 'lucide-react'
import { listaTowarzystwIdd } from '@/core/policies/insurers'
import type { ProfilIdd } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { StoredFields } from '@/ui/StoredFields'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { DistributorAnswer } from './DistributorAnswer'
import { profilIddKompletny, scalProfilIdd, zapiszProfilIdd } from './distributorProfile'
import { type ClaimsViewer, useClaimsPilot } from './claimsViewer'

type Answer = Pick<ProfilIdd, 'status' | 'towarzystwaLista'>

/** In what capacity the user sells insurance: claims and needs analyses go by it. */
export function DistributorPanel(viewer: ClaimsViewer) {
  const { t } = useText('sek.DistributorPanel')
  const { uid, idd } = viewer.user
  const isAdmitted = useClaimsPilot(viewer)
  const stored = { status: idd?.status, towarzystwaLista: listaTowarzystwIdd(idd) }
  const [answer, setAnswer, draft] = useDraft<Answer>(null, uid, stored)
  if (!isAdmitted) return null

  async function save() {
    try {
      await zapiszProfilIdd(db, uid, scalProfilIdd(idd, answer))
      draft.startAnew()
      setAiToast({ type: 'success', message: translate('sek.DistributorPanel.zapisano') })
    } catch (error) {
      setAiToast({ type: 'error', message: failureText(error, translate('app.toastSaveError')) })
    }
  }

  return (
    <Card icon={IdCard} title={t('tytul')} text={t('opis')}>
      <StoredFields className="flex flex-col items-start gap-4">
        <DistributorAnswer answer={answer} onChange={setAnswer} />
        <Button variant="primary" disabled={!draft.isTyped || !profilIddKompletny(answer)} onClick={save}>
          {translate('common.save')}
        </Button>
      </StoredFields>
    </Card>
  )
}
