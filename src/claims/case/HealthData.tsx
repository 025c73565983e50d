import { HeartPulse } from 'lucide-react'
import { tekstZgody } from '@/core/claims/claimWording'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'
import { zapiszOpisMedyczny, zapiszZgodeMedyczna } from '../caseServices'
import { cofnijZgodeMedyczna } from '../caseFiles'
import { HospitalDays } from '../HospitalDays'
import type { CasePart, HealthDraft } from './casePart'
import { CaseSection } from './CaseSection'

export function HealthConsent({ ctx, sprawa, isEditable, seesHealth, isBlocked, wykonajAkcjeSprawy }: CasePart) {
  const { t } = useText()
  if (!isEditable || !sprawa.osobowa || seesHealth) return null

  return (
    <CaseSection icon={HeartPulse} title={t('szkody.zgoda.tytul')}>
      {sprawa.zgodaMedyczna?.cofnieta && (
        <p className="text-sm">{t('szkody.zgoda.cofnieta', { data: sprawa.zgodaMedyczna.cofnieta })}</p>
      )}
      <blockquote className="rounded-lg bg-fill px-3.5 py-3">{t(tekstZgody)}</blockquote>
      <Button
        variant="primary"
        wraps
        className="self-start text-left"
        disabled={isBlocked('zgoda')}
        onClick={() => wykonajAkcjeSprawy('zgoda', () => zapiszZgodeMedyczna(ctx, sprawa))}
      >
        {t('szkody.zgoda.potwierdzam')}
      </Button>
    </CaseSection>
  )
}

/** Offered also once the claim is closed: until its time is up it keeps what was said. */
export function ConsentWithdrawal({ sprawa, seesHealth, ask, isBlocked, wykonajAkcjeSprawy }: CasePart) {
  const { t } = useText('szkody.zgoda')
  if (!seesHealth) return null

  async function withdraw() {
    if (await ask(t('pytanieCofnij')))
      await wykonajAkcjeSprawy('cofnijZgode', () => cofnijZgodeMedyczna(sprawa), t('cofnietaZapisano'))
  }
  return (
    <Button
      size="sm"
      variant="danger-quiet"
      wraps
      className="-ml-2.5 self-start text-left"
      disabled={isBlocked('cofnijZgode')}
      onClick={withdraw}
    >
      {t('cofnij')}
    </Button>
  )
}

export function HealthDescription(part: CasePart) {
  const { t } = useText('szkody')
  const { ctx, sprawa, medyczna, isEditable, seesHealth, drafts, setDraft, dropDraft, isBlocked } = part
  // Before the stored text has come an empty field would be saved over it.
  if (!seesHealth || !medyczna) return null

  const { opis = '', rozpoznanie = '', dniSzpitala } = medyczna.opis ?? {}
  const draft = drafts.health ?? { opis, rozpoznanie, dniSzpitala: dniSzpitala ? String(dniSzpitala) : '' }
  const change = (values: Partial<HealthDraft>) => setDraft('health', { ...draft, ...values })

  async function save() {
    const action = () => zapiszOpisMedyczny(ctx, sprawa, draft)
    if (await part.wykonajAkcjeSprawy('opisMed', action, t('zapisano'))) dropDraft('health', drafts.health)
  }

  return (
    <CaseSection icon={HeartPulse} title={t('sprawa.daneZdrowia')}>
      <PoleTekstowe
        etykieta={t('sprawa.opisZdarzenia')}
        wiersze={3}
        max={4000}
        disabled={!isEditable}
        value={draft.opis}
        onChange={(text) => change({ opis: text })}
      />
      <div className="grid gap-3 md:grid-cols-[2fr_1fr]">
        <PoleTekstowe
          etykieta={t('sprawa.rozpoznanie')}
          max={300}
          disabled={!isEditable}
          value={draft.rozpoznanie}
          onChange={(text) => change({ rozpoznanie: text })}
        />
        <HospitalDays
          disabled={!isEditable}
          value={draft.dniSzpitala}
          onChange={(days) => change({ dniSzpitala: days })}
        />
      </div>
      {isEditable && (
        <Button saves className="self-start" disabled={isBlocked('opisMed')} onClick={save}>
          {t('zapisz')}
        </Button>
      )}
    </CaseSection>
  )
}
