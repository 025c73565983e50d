import { Download, Star } from 'lucide-react'
import { useEffect, useState } from 'react'
import { appendDictation } from '@/core/ai/dictatedText'
import { fillReviewSms } from '@/core/leads/reviews'
import { isGoogleReviewUrl } from '@/core/texts/links'
import { userPath } from '@/core/database/paths'
import type { SessionUser } from '@/core/records/user'
import type { SetToast } from '@/ui/toastMessage'
import { db, updateDocument } from '@/platform/database'
import { qrCodePng } from '@/platform/qrCode'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { LinkButton } from '@/ui/LinkButton'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useUnsavedDraft } from '@/ui/unsavedDraft'
import { useText } from '@/ui/useText'

const longestText = 160

interface Props {
  user: SessionUser
  setAiToast: SetToast
}

/** Where an agent's clients may review him, and how he asks them. */
export function ReviewSettingsSection({ user, setAiToast }: Props) {
  const { t } = useText('sek.OpinieGoogle')
  const { t: text } = useText()
  // Null until something is typed: it may change on another device.
  const [typedUrl, setUrl] = useState<string | null>(null)
  const [typedText, setSzablon] = useState<string | null>(null)
  const url = typedUrl ?? user.googleReviewUrl ?? ''
  const szablon = typedText ?? user.smsTemplateOpinia ?? ''
  const address = url.trim()
  const isWrong = address !== '' && !isGoogleReviewUrl(address)

  useUnsavedDraft(address !== (user.googleReviewUrl ?? '') || szablon.trim() !== (user.smsTemplateOpinia ?? ''))

  async function save() {
    if (isWrong) return setAiToast({ type: 'error', message: text('sek.SettingsView.linkDoOpiniiMusiProwadzicDo') })
    try {
      await updateDocument(db, userPath(user.uid), {
        ...(typedUrl !== null && { googleReviewUrl: address }),
        ...(typedText !== null && { smsTemplateOpinia: szablon.trim() }),
      })
      setUrl((now) => (now === typedUrl ? null : now))
      setSzablon((now) => (now === typedText ? null : now))
      setAiToast({ type: 'success', message: t('zapisanoOpinie') })
    } catch {
      setAiToast({ type: 'error', message: text('sek.SettingsView.nieUdaloSieZapisacUstawienia') })
    }
  }

  return (
    <Card
      id="ustawienia-opinie-google"
      tabIndex={-1}
      icon={Star}
      title={t('opinieGoogle')}
      text={t('klienciCorazCzesciejPytajaGeminiI')}
    >
      <div className="flex flex-col gap-4">
        <Field label={t('linkDoTwoichOpiniiGoogle')} error={isWrong && t('toNieWygladaNaLinkGoogle')}>
          <TextInput type="url" placeholder="https://g.page/r/…/review" value={url} onChange={setUrl} />
        </Field>
        <ol className="list-decimal pl-5 text-sm text-muted">
          <li>{t('wpiszWGoogleNazweSwojejFirmy')}</li>
          <li>{t('kliknijPoprosOOpinieAlboZbieraj')}</li>
          <li>{t('skopiujLinkIWklejGoTutaj')}</li>
        </ol>
        <Field
          label={t('trescSmsAOpcjonalnie')}
          hint={t('znacznikiOpis', { link: '{link}', nazwa: '{nazwa_wyswietlana}' })}
        >
          <DictationField
            tryb="tekst"
            onTekst={(spoken) => setSzablon((old) => appendDictation(old ?? szablon, spoken, 'tekst', longestText))}
          >
            <Textarea
              rows={2}
              maxLength={longestText}
              placeholder={t('zostawPusteZebyUzycGotowejTresci')}
              value={szablon}
              onChange={setSzablon}
            />
          </DictationField>
        </Field>
        <p className="rounded-lg bg-fill p-3 text-sm wrap-anywhere">
          {t('podgladTresc', { tresc: fillReviewSms(szablon, user.name || user.smsSenderName) })}
        </p>
        <ReviewQrCode address={isWrong ? '' : address} />
        <Button className="self-start" variant="primary" onClick={save}>
          {t('zapiszOpinie')}
        </Button>
      </div>
    </Card>
  )
}

function ReviewQrCode({ address }: { address: string }) {
  const { t } = useText('sek.OpinieGoogle')
  const [made, setMade] = useState({ address: '', picture: '' })
  useEffect(() => {
    if (!address) return
    qrCodePng(address).then(
      (picture) => setMade({ address, picture }),
      () => {},
    )
  }, [address])
  if (!address || made.address !== address) return null
  return (
    <div className="flex flex-wrap items-center gap-4">
      <img src={made.picture} alt={t('kodQrDoOpiniiGoogle')} className="size-32 rounded-lg" />
      <div className="flex min-w-0 flex-1 basis-48 flex-col items-start gap-2 text-sm text-muted">
        {t('kodQrDoTwoichOpiniiWydrukuj')}
        <LinkButton icon={Download} href={made.picture} download="opinia-google-qr.png">
          {t('pobierzKodQr')}
        </LinkButton>
      </div>
    </div>
  )
}
