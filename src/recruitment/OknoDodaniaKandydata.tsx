import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/contact/emails'
import type { OfertaPracy } from '@/core/records/recruitment'
import { normalizujZrodlo } from '@/core/recruitment/answers'
import { longestNote } from '@/core/recruitment/limits'
import { hasAi } from '@/core/settings'
import { przygotujPlikDoWyslania } from '@/platform/images'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Dialog } from '@/ui/Dialog'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FileButton } from '@/ui/FileButton'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { useFailure } from '@/ui/useFailure'
import { useLatest } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { acceptedCandidateFiles } from './acceptedFiles'
import { offerLabel } from './jobOffer'
import {
  fileErrorText,
  noConnection,
  parametrJezyka,
  tekstBleduRekrutacji,
  wyslijAkcjeRekrutacji,
} from './recruitmentCalls'

interface Props {
  offers: readonly Stored<OfertaPracy>[]
  /** With the id of a new candidate when one was added. */
  onClose: (candidateId?: string) => void
}

const emptyForm = {
  ...{ imie: '', nazwisko: '', email: '', telefon: '', miasto: '' },
  ...{ zrodlo: 'polecenie', ofertaId: '', notatka: '' },
}

/** For people who did not come through the public page. */
export function OknoDodaniaKandydata({ offers, onClose }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const [form, setForm] = useState(emptyForm)
  const [cv, setCv] = useState<File | null>(null)
  const [isAsked, setAsked] = useState(false)
  const [fault, setFault] = useFailure(`${form.imie} ${form.nazwisko}`.trim())
  const whileShown = useLatest()
  const set = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }))
  const text = (name: keyof typeof form, maxLength: number) => ({
    value: form[name],
    maxLength,
    onChange: (value: string) => set({ [name]: value }),
  })

  const hasEmail = poprawnyEmail(form.email.trim())
  const wyslijEmail = isAsked && hasEmail
  const fieldNames: Record<string, string> = {
    imie: t('imieMale'),
    nazwisko: t('nazwisko'),
    email: 'e-mail',
    telefon: t('telefon'),
  }
  const spoken: PoleMikrofonu[] = [
    { klucz: 'imie', opis: fieldNames.imie, typ: 'imie' },
    { klucz: 'nazwisko', opis: 'nazwisko', typ: 'imie' },
    { klucz: 'telefon', opis: 'telefon', typ: 'telefon' },
    { klucz: 'email', opis: 'e-mail', typ: 'email' },
    { klucz: 'miasto', opis: 'miasto', typ: 'imie' },
    { klucz: 'zrodlo', opis: t('zrodloSkadKandydatNpPolecenieTargi'), typ: 'krotkie' },
    { klucz: 'notatka', opis: t('notatkaOKandydacie'), typ: 'tekst' },
  ]

  async function wyslijNowegoKandydata() {
    if (form.imie.trim().length < 2 || form.nazwisko.trim().length < 2) return setFault(t('podajImieINazwisko'))
    if (isAsked && !hasEmail) return setFault(t('zebyWyslacPotwierdzenieWpiszPoprawnyE'))
    setFault('')
    // Whoever has left while the CV was on its way may be adding the next one.
    const id = await whileShown(stored())
    if (id) onClose(id)
  }

  /** The candidate's id, unless he was refused. */
  async function stored(): Promise<string | undefined> {
    const failed = t('nieUdaloSieDodacKandydata')
    let plik
    try {
      plik = cv && (await przygotujPlikDoWyslania(cv))
    } catch (error) {
      console.warn('[Kandydat] dodawanie:', error)
      setFault(fileErrorText(error, failed))
      return
    }
    try {
      const result = await wyslijAkcjeRekrutacji<{ id: string; pola: string[] }>({
        akcja: 'dodaj',
        ...form,
        zrodlo: normalizujZrodlo(form.zrodlo),
        wyslijEmail,
        ...(plik && { plik }),
        ...parametrJezyka(),
      })
      const { ok, id, blad, pola } = result.j
      if (result.status === 200 && ok) {
        const message = t(cv ? 'kandydatDodanyInteligencjaKelvoCzytaCv' : 'kandydatDodany')
        setAiToast({ type: 'success', message })
        return id
      }
      const named = blad === 'pola' && Array.isArray(pola) && pola.map((name) => fieldNames[name] ?? name).join(', ')
      setFault(named ? t('sprawdz', { a: named }) : tekstBleduRekrutacji(result, failed))
    } catch (error) {
      console.warn('[Kandydat] dodawanie:', error)
      setFault(noConnection())
    }
  }

  return (
    <Dialog
      size="lg"
      title={t('dodajKandydataRecznie')}
      onClose={onClose}
      onSubmit={wyslijNowegoKandydata}
      submitLabel={t('dodaj')}
      needsConnection
    >
      {hasAi && (
        <GlownyMikrofon
          kontekst="dodawanie kandydata do pracy w agencji ubezpieczeniowej"
          pola={spoken}
          wartosci={form}
          nadpisz={['zrodlo']}
          onWynik={set}
        />
      )}
      <p className="text-sm text-muted">{t('dlaKandydatowSpozaFormularzaZPolecenia')}</p>
      <FormGrid>
        <PoleTekstowe {...text('imie', 60)} etykieta={t('imie2')} tryb="imie" required />
        <PoleTekstowe {...text('nazwisko', 80)} etykieta={t('nazwisko2')} tryb="imie" required />
        <PoleTekstowe {...text('email', 120)} etykieta={t('eMail')} tryb="email" />
        <PoleTekstowe {...text('telefon', 24)} etykieta={t('telefon2')} tryb="telefon" />
        <PoleTekstowe {...text('miasto', 80)} etykieta={t('miasto2')} tryb="imie" />
        <PoleTekstowe {...text('zrodlo', 30)} etykieta={t('zrodloNpPolecenieTargi')} tryb="krotkie" />
        {offers.length > 0 && (
          <Field label={t('ofertaNieobowiazkowo')} full>
            <Select
              options={[
                { value: '', label: t('bezOferty') },
                ...offers.map((offer) => ({
                  value: offer.id,
                  label: offerLabel(offer, t('ofertaBezTytulu'), t('wylaczonaWNawiasie')),
                })),
              ]}
              value={form.ofertaId}
              onChange={(ofertaId) => set({ ofertaId })}
            />
          </Field>
        )}
      </FormGrid>
      <div>
        <p className="mb-1.5 text-sm font-medium text-soft">{t('cvNieobowiazkowo')}</p>
        <div className="flex flex-wrap items-center gap-2">
          <FileButton
            accept={acceptedCandidateFiles}
            onFiles={([file]) => {
              setCv(file)
              setFault('')
            }}
          >
            {t(cv ? 'zmienPlik' : 'wybierzPlik')}
          </FileButton>
          {cv && (
            <>
              <span className="min-w-0 truncate text-sm">{cv.name}</span>
              <Button variant="ghost" size="sm" onClick={() => setCv(null)}>
                {t('usun')}
              </Button>
            </>
          )}
        </div>
        <p className="mt-1.5 caption">{t('pdfDocxJpgAlboPngDo')}</p>
      </div>
      <PoleTekstowe
        {...text('notatka', longestNote)}
        etykieta={t('notatkaNieobowiazkowo')}
        wiersze={2}
        podpowiedz={t('npPolecilaAniaZBiuraZna')}
      />
      <Checkbox
        checked={wyslijEmail}
        disabled={!hasEmail}
        onChange={setAsked}
        label={t('wyslijKandydatowiEMailZPotwierdzeniem')}
        hint={t('wiadomoscInformujeTezOPrzetwarzaniuDanyc', { a: hasEmail ? '' : t('wpiszEmailZebyWlaczyc') })}
      />
      {!wyslijEmail && <Banner tone="neutral">{t('bezEMailaPamietajZebyPoinformowac')}</Banner>}
      {fault && <Banner tone="danger">{fault}</Banner>}
    </Dialog>
  )
}
