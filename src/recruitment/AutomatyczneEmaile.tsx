import { useState } from 'react'
import { changedValues } from '@/core/merging/changedValues'
import { onlyFields } from '@/core/database/storedValues'
import type { Replaced } from '@/core/merging/mergeForm'
import type { SzablonRekrutacji, SzablonyRekrutacji } from '@/core/records/recruitment'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Checkbox } from '@/ui/Checkbox'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { sendForm } from '@/ui/saveForm'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { noConnection, tekstBleduRekrutacji, wyslijAkcjeRekrutacji } from './recruitmentCalls'

interface Props {
  templates: SzablonyRekrutacji
  onSaved: (templates: SzablonyRekrutacji) => void
}

/** What a template's switch does. */
const opisySzablonowAuto: Record<string, string> = {
  odmowa: 'sek.PanelRekrutacja.przyOdrzuceniuPoleWyslijEMail',
  witamy: 'sek.PanelRekrutacja.wysylanySamPoKliknieciuPrzyjmijW',
}

/** How the office words its mails to candidates. */
export function AutomatyczneEmaile({ templates, onSaved }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const { t: full } = useText()
  const [draft, setDraft, { opened }] = useDraft(null, '', templates)
  const [fault, setFault] = useState('')
  const [busy, run] = useBusy()

  const change = (kind: string, changes: Partial<SzablonRekrutacji>) =>
    setDraft((before) => ({ ...before, [kind]: { ...before[kind], ...changes } }))

  async function save() {
    setFault('')
    try {
      // A colleague may have changed the other mails since they were read.
      const szablonyZmienione = changedValues(opened, draft)
      const przed = onlyFields(opened, Object.keys(szablonyZmienione))
      const body = { akcja: 'szablony_zapisz', szablony: szablonyZmienione, przed }
      const result = await sendForm(
        (pokazane) =>
          wyslijAkcjeRekrutacji<{ szablony: SzablonyRekrutacji; zastapi: Replaced[] }>({ ...body, pokazane }),
        ({ j }) => j.zastapi,
      )
      if (!result) return
      const { szablony } = result.j
      if (result.status !== 200 || !szablony)
        return setFault(tekstBleduRekrutacji(result, t('nieUdaloSieZapisacSzablonow')))
      setDraft(szablony)
      onSaved(szablony)
      setAiToast({ type: 'success', message: t('szablonyZapisane') })
    } catch (error) {
      console.warn('[Szablony] zapis:', error)
      setFault(noConnection())
    }
  }

  return (
    <div className="flex flex-col gap-3">
      <p className="text-sm text-muted">
        {t('eMaileDoKandydatowWychodzaZ')} <b>{[t('imie'), t('termin'), '{stanowisko}', t('biuro')].join(', ')}</b>.{' '}
        {t('informacjeODanychOsobowychRodoSystem')}
      </p>
      {Object.entries(draft).map(([kind, { nazwa, maAuto, auto, temat, tresc }]) => (
        // What was typed into it while it is stored would be replaced by what is.
        <Card key={kind} title={nazwa} inert={busy}>
          <div className="flex flex-col gap-3">
            {maAuto ? (
              <Checkbox
                label={t('automatycznie')}
                hint={opisySzablonowAuto[kind] && full(opisySzablonowAuto[kind])}
                checked={auto}
                onChange={(next) => change(kind, { auto: next })}
              />
            ) : (
              <p className="caption">{t('wysylaszZKartyKandydataEMail')}</p>
            )}
            <PoleTekstowe
              etykieta={t('temat')}
              tryb="krotkie"
              maxLength={150}
              value={temat}
              onChange={(next) => change(kind, { temat: next })}
            />
            <PoleTekstowe
              etykieta={t('tresc')}
              wiersze={6}
              maxLength={3000}
              value={tresc}
              onChange={(next) => change(kind, { tresc: next })}
            />
            <Button size="sm" variant="ghost" className="w-fit" onClick={() => change(kind, { temat: '', tresc: '' })}>
              {t('przywrocTrescDomyslnaPoZapisaniu')}
            </Button>
          </div>
        </Card>
      ))}
      {fault && <Banner tone="danger">{fault}</Banner>}
      <div className="page-foot flex py-3">
        <Button variant="primary" size="lg" onClick={() => run(save)}>
          {t('zapiszSzablony')}
        </Button>
      </div>
    </div>
  )
}
