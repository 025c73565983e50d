import type { BusinessCard } from '@/core/records/company'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import type { Latest } from '@/ui/useLive'
import { AiRefusal, stopIfRefused } from '@/platform/aiRefusal'
import { callFunction } from '@/platform/callFunction'
import { isNativeApp } from '@/platform/device'
import { hasCameraAccess, openNativeAppSettings, requestCameraAccess } from '@/platform/devicePermissions'
import { downscaleImageToJpeg } from '@/platform/images'
import type { NewLeadForm } from '../emptyForms'
import { applyScannedCard, withTyped } from './fillNewLead'

interface Deps {
  newLead: NewLeadForm
  /** As "Anuluj" has left it. */
  givenUpLead: NewLeadForm | null
  setAiToast: SetToast
  setNewLead: (change: (form: NewLeadForm) => NewLeadForm) => void
  setGivenUpLead: (form: null) => void
}

/** Fills the form of a new lead from the photo of a business card. */
export async function onCardScan(
  { newLead, givenUpLead, setAiToast, setNewLead, setGivenUpLead }: Deps,
  file: File,
  whileShown: Latest,
): Promise<void> {
  if (!file.type.toLowerCase().startsWith('image/')) return setAiToast(translate('app.toastCardError'))

  setAiToast(translate('app.toastCardReading'))
  try {
    const card = await whileShown(readCard(file))
    if (!card.isCard) return setAiToast(translate('app.toastCardNotFound'))
    setNewLead((form) => withTyped(applyScannedCard(form, card, givenUpLead), form, newLead))
    setGivenUpLead(null)
    setAiToast(translate('app.toastCardFilled'))
  } catch (error) {
    if (error instanceof AiRefusal) return
    console.error('Skan wizytówki — błąd:', error)
    setAiToast(translate('app.toastCardError'))
  }
}

async function readCard(file: File): Promise<Partial<BusinessCard>> {
  const picture = await downscaleImageToJpeg(file)
  const reply = await callFunction<BusinessCard>('readKelvoCard', picture, { query: { mime: 'image/jpeg' } })
  stopIfRefused(reply)
  if (!reply.ok) throw new Error(reply.answer.error ?? String(reply.status))
  return reply.answer
}

/** A phone that was once told no does not ask again: only its settings can bring the camera back. */
export async function ensureCameraForCardScan(): Promise<boolean> {
  if (!isNativeApp() || (await hasCameraAccess()) || (await requestCameraAccess())) return true
  if (window.confirm(translate('addLead.errorCameraPermissionApp'))) await openNativeAppSettings()
  return false
}
