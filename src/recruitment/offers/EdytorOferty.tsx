import { Link2, Sparkles } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { changedValues } from '@/core/merging/changedValues'
import type { Organization } from '@/core/records/organization'
import type { OfertaPracy } from '@/core/records/recruitment'
import type { SessionUser } from '@/core/records/user'
import { linkOfertyPracy } from '@/core/recruitment/jobLink'
import { offerFieldLimits } from '@/core/recruitment/limits'
import { hasAi } from '@/core/settings'
import { errorCode, failureText } from '@/core/texts/userError'
import { callRoute } from '@/platform/callFunction'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { copyText } from '@/ui/copyText'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'
import {
  firstOfferForm,
  formyWspolpracy,
  formyWynagrodzenia,
  nowyLinkOferty,
  type OfferForm,
  saveOffer,
  stanowiskaOfert,
} from '../jobOffer'
import { parametrJezyka } from '../recruitmentCalls'

interface Props {
  user: SessionUser
  orgId: string
  office: Organization | null
  /** Null for a new one. */
  offer: Stored<OfertaPracy> | null
  newest?: OfertaPracy
  onClose: () => void
}

const shortestTitle = 3
const positionsId = 'stanowiska-ofert'

/** A stored text that the list lacks stays until another is chosen. */
const optionsWith = (list: readonly string[], value: string) =>
  [...new Set([...list, value])].filter(Boolean).map((text) => ({ value: text, label: text }))

export function EdytorOferty({ user, orgId, office, offer, newest, onClose }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const [opened] = useState(offer)
  const [form, setForm] = useState(() => firstOfferForm(offer, newest, office))
  const [about, setAbout] = useState('')
  const [fault, setFault] = useState('')
  const isOnline = useIsOnline()
  const set = (changes: Partial<OfferForm>) => setForm((before) => ({ ...before, ...changes }))
  const text = (name: keyof OfferForm) => ({
    value: form[name],
    max: offerFieldLimits[name],
    maxLength: offerFieldLimits[name],
    onChange: (value: string) => set({ [name]: value }),
  })

  async function write() {
    setFault('')
    const { stanowisko, miasto, forma, wynagrodzenie, nazwaBiura } = form
    const asked = { stanowisko, miasto, forma, wynagrodzenie, oBiurze: about, nazwaBiura, ...parametrJezyka() }
    try {
      const { ok, status, answer } = await callRoute<{ tytul: string; opis: string; blad: string }>(
        '/api/rekrutacja/ogloszenie',
        asked,
      )
      if (ok && answer.ok) {
        const { tytul = '', opis = '' } = answer
        return setForm((now) => {
          // What he has typed since he asked for it stands. He may also have made room for it.
          const typed = changedValues(form, now)
          return { ...now, tytul: typed.tytul || tytul, opis: typed.opis || opis }
        })
      }
      if (status === 429) return setFault(t('dzisBiuroNapisaloJuzDuzoOgloszen'))
      if (status === 403 && answer.blad === 'wylaczone') return setFault(t('inteligencjaKelvoJestWylaczonaWUstawieni'))
      const a = answer.blad || status
      setFault(t('nieUdaloSieNapisacTresciSprobuj', { a }))
    } catch (error) {
      console.warn('[Oferta] treść ogłoszenia:', error)
      setFault(t('nieUdaloSiePolaczycZSerwerem2'))
    }
  }

  async function save() {
    if (form.tytul.trim().length < shortestTitle) return setFault(t('wpiszTytulOgloszeniaAlboPoprosInteligenc'))
    setFault('')
    try {
      const newOffer = await saveOffer(db, { offer: opened, form, orgId, email: user.email })
      if (newOffer === false) return
      const isCopied = newOffer !== null && (await copyText(linkOfertyPracy(newOffer)))
      const published = isCopied
        ? t('ofertaOpublikowanaLinkSkopiowanyDoSchowk')
        : t('ofertaOpublikowanaLinkSkopiujeszPrzycisk')
      setAiToast({ type: 'success', message: newOffer ? published : t('ofertaZapisana') })
      onClose()
    } catch (error) {
      console.warn('[Oferta] zapis:', error)
      const isRefused = errorCode(error) === 'permission-denied'
      setFault(isRefused ? t('brakUprawnienTeOperacjeMozeWykonac') : failureText(error, t('nieUdaloSieZapisacOferty')))
    }
  }

  async function renewLink() {
    const question = t('utworzycNowyLinkTejOfertyObecny')
    if (!offer || !confirm(question)) return
    try {
      await nowyLinkOferty(db, offer)
      const message = t('nowyLinkGotowyStaraOfertaZostala')
      setAiToast({ type: 'success', message })
      onClose()
    } catch (error) {
      console.warn('[Oferta] nowy link:', error)
      setFault(t('nieUdaloSieUtworzycNowegoLinku'))
    }
  }

  return (
    <Dialog
      size="lg"
      title={t(offer ? 'edytujOferte' : 'nowaOfertaRekrutacyjna')}
      onClose={onClose}
      onSubmit={save}
      submitLabel={t(offer ? 'zapisz' : 'opublikujISkopiujLink')}
      needsConnection
      footerStart={
        offer && (
          <Button size="lg" variant="ghost" icon={Link2} disabled={!isOnline} onClick={renewLink}>
            {t('nowyLinkStaryPrzestanieDzialac')}
          </Button>
        )
      }
    >
      <FormGrid>
        <PoleTekstowe {...text('stanowisko')} etykieta={t('stanowisko')} tryb="krotkie" lista={positionsId} />
        <PoleTekstowe
          {...text('miasto')}
          etykieta={t('miasto2')}
          tryb="imie"
          podpowiedz={t('npKrakowAlboCalaPolska')}
        />
        <Field label={t('formaWspolpracy')}>
          <Select
            options={optionsWith(formyWspolpracy, form.forma)}
            value={form.forma}
            onChange={(forma) => set({ forma })}
          />
        </Field>
        <Field label={t('wynagrodzenie')}>
          <Select
            options={optionsWith(formyWynagrodzenia, form.wynagrodzenie)}
            value={form.wynagrodzenie}
            onChange={(wynagrodzenie) => set({ wynagrodzenie })}
          />
        </Field>
      </FormGrid>
      <datalist id={positionsId}>
        {stanowiskaOfert.map((position) => (
          <option key={position} value={position} />
        ))}
      </datalist>
      {hasAi && (
        <div className="flex flex-col items-start gap-3 rounded-lg bg-fill p-3 *:w-full">
          <PoleTekstowe
            etykieta={t('kilkaSlowOBiurzeDlaInteligencji')}
            value={about}
            onChange={setAbout}
            wiersze={2}
            maxLength={1000}
            podpowiedz={t('npMultiagencja8OsobSzkolimyOd')}
          />
          <Button icon={Sparkles} className="w-fit!" onClick={write}>
            {t(form.opis ? 'napiszTrescOdNowa' : 'napiszTrescOgloszenia')}
          </Button>
        </div>
      )}
      <PoleTekstowe {...text('tytul')} etykieta={t('tytulNaStronie')} tryb="krotkie" />
      <PoleTekstowe
        {...text('opis')}
        etykieta={t('trescOgloszenia')}
        wiersze={9}
        hint={t('mozeszWszystkoPoprawicPrzedPublikacja')}
      />
      <FormGrid>
        <PoleTekstowe {...text('nazwaBiura')} etykieta={t('nazwaBiuraNaStronie')} tryb="krotkie" />
        <PoleTekstowe
          {...text('kontaktRodo')}
          etykieta={t('kontaktWSprawieDanychRodo')}
          podpowiedz={t('npBiuroLipowaUlLipowa4')}
        />
      </FormGrid>
      {fault && <Banner tone="danger">{fault}</Banner>}
    </Dialog>
  )
}
