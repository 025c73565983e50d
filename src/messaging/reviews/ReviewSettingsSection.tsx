/*
 * Lets an agent set the link to his Google reviews and his own wording of the SMS, with a preview
 * and a QR code drawn from what is typed. The fields live in a draft, and nothing is stored until
 * he saves. The link is checked as he types: a wrong one shows an error, hides the QR code and
 * stops the saving.
 */
import { Download, Star } from 'lucide-react'
import { useEffect, useState } from 'react'
import { appendDictation } from '@/core/ai/dictatedText'
import { fillReviewSms } from '@/core/leads/reviews'
import { isGoogleReviewUrl } from '@/core/texts/links'
import { userPath } from '@/core/database/paths'
import { changedValues } from '@/core/merging/changedValues'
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
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'

/**
 * The same limit holds for typing and for dictation, which reaches the form without passing
 * through the text area's maxLength.
 */
const longestText = 160

interface Props {
  user: SessionUser
  setAiToast: SetToast
}

/** Where an agent's clients may review him, and how he asks them. */
export function ReviewSettingsSection({ user, setAiToast }: Props) {
  const { t } = useText('sek.OpinieGoogle')
  const { t: text } = useText()
  // A user who has set neither starts from empty strings, so the inputs are controlled from the
  // first render.
  const { googleReviewUrl = '', smsTemplateOpinia = '' } = user
  const [form, setForm, draft] = useDraft(null, user.uid, { googleReviewUrl, smsTemplateOpinia })
  // Merges into the latest draft, so a change to one field does not undo one just made to the
  // other.
  const change = (typed: Partial<typeof form>) => setForm((old) => ({ ...old, ...typed }))
  const address = form.googleReviewUrl.trim()
  // An empty address is not wrong: it is how an agent removes his link. The check runs on the
  // trimmed text, so a space pasted along with the link does no harm.
  const isWrong = address !== '' && !isGoogleReviewUrl(address)

  async function save() {
    // The check is repeated here because the button stays active beside a wrong link; this way a
    // click explains why nothing was saved.
    if (isWrong) return setAiToast({ type: 'error', message: text('sek.SettingsView.linkDoOpiniiMusiProwadzicDo') })
    try {
      const settled = { googleReviewUrl: address, smsTemplateOpinia: form.smsTemplateOpinia.trim() }
      // Puts the trimmed values back into the fields, so the form shows just what is being stored.
      setForm(settled)
      // The update is worked out from the values the draft was opened with and the settled ones,
      // and touches the user's own profile only.
      await updateDocument(db, userPath(user.uid), changedValues(draft.opened, settled))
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
          <TextInput
            type="url"
            placeholder="https://g.page/r/…/review"
            value={form.googleReviewUrl}
            onChange={(url) => change({ googleReviewUrl: url })}
          />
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
            onTekst={(spoken) =>
              setForm((old) => ({
                ...old,
                smsTemplateOpinia: appendDictation(old.smsTemplateOpinia, spoken, 'tekst', longestText),
              }))
            }
          >
            <Textarea
              rows={2}
              maxLength={longestText}
              placeholder={t('zostawPusteZebyUzycGotowejTresci')}
              value={form.smsTemplateOpinia}
              onChange={(text) => change({ smsTemplateOpinia: text })}
            />
          </DictationField>
        </Field>
        <p className="rounded-lg bg-fill p-3 text-sm wrap-anywhere">
          {t('podgladTresc', { tresc: fillReviewSms(form.smsTemplateOpinia, user.name || user.smsSenderName) })}
        </p>
        <ReviewQrCode address={isWrong ? '' : address} />
        <Button className="self-start" variant="primary" onClick={save}>
          {t('zapiszOpinie')}
        </Button>
      </div>
    </Card>
  )
}

/**
 * Draws the code for a link that has passed the check; the parent passes an empty address for a
 * wrong one, and then nothing is shown.
 */
function ReviewQrCode({ address }: { address: string }) {
  const { t } = useText('sek.OpinieGoogle')
  // The picture is kept with the address it was made for, so the two can be compared before it is
  // shown.
  const [made, setMade] = useState({ address: '', picture: '' })
  useEffect(() => {
    if (!address) return
    // A code that cannot be made raises no message: the state stays as it was, and the section
    // simply does not appear for that address.
    qrCodePng(address).then(
      (picture) => setMade({ address, picture }),
      () => {},
    )
  }, [address])
  // While a new code is being made, the old picture belongs to the previous address and is held
  // back. After a change from link A to link B nothing shows until the picture for B is there, so
  // the agent cannot download a code that leads to A.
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
