import { IdCard } from 'lucide-react'
import { useState } from 'react'
import { listaTowarzystwIdd } from '@/core/policies/insurers'
import type { ProfilIdd } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { useUnsavedDraft } from '@/ui/unsavedDraft'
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
  const [edited, setEdited] = useState<Answer | null>(null)
  const answer = edited ?? { status: idd?.status, towarzystwaLista: listaTowarzystwIdd(idd) }
  useUnsavedDraft(edited !== null)
  if (!isAdmitted) return null

  async function save() {
    try {
      await zapiszProfilIdd(db, uid, scalProfilIdd(idd, answer))
      setEdited(null)
      setAiToast({ type: 'success', message: translate('sek.DistributorPanel.zapisano') })
    } catch (error) {
      setAiToast({ type: 'error', message: failureText(error, translate('app.toastSaveError')) })
    }
  }

  return (
    <Card icon={IdCard} title={t('tytul')} text={t('opis')}>
      <div className="flex flex-col items-start gap-4">
        <DistributorAnswer answer={answer} onChange={setEdited} />
        <Button variant="primary" disabled={!edited || !profilIddKompletny(answer)} onClick={save}>
          {translate('common.save')}
        </Button>
      </div>
    </Card>
  )
}
