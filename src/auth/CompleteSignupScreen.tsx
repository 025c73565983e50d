import { Building2, LoaderCircle, User } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { appendDictation, type TrybDyktowania } from '@/core/ai/dictatedText'
import { translate } from '@/core/texts/text'
import { errorMessage, UserError } from '@/core/texts/userError'
import { callFunction, explainOffline } from '@/platform/callFunction'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { GateCard } from '@/ui/GateCard'
import { LogoMark } from '@/ui/LogoMark'
import { TextInput, type TextInputProps } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import type { NamedUser } from './biometrics'

const accountTypes = [
  {
    value: 'individual',
    icon: User,
    title: 'sek.CompleteSignupScreen.pracujeSam',
    text: 'sek.CompleteSignupScreen.wlasnaBazaKlientowBezZespolu',
  },
  {
    value: 'agency',
    icon: Building2,
    title: 'sek.CompleteSignupScreen.mamBiuro',
    text: 'sek.CompleteSignupScreen.zespolWspolnyKalendarzSekretariat',
  },
]

type Signup = Record<'accountType' | 'name' | 'companyName' | 'nip' | 'phone', string>

async function register({ accountType, name, companyName, nip, phone }: Signup): Promise<void> {
  if (!name.trim()) throw new UserError(translate('sek.CompleteSignupScreen.podajImieINazwiskoTakBeda'))
  if (accountType === 'agency' && !companyName.trim()) {
    throw new UserError(translate('sek.CompleteSignupScreen.podajNazweBiura'))
  }
  const { ok, answer } = await callFunction('registerOrgAndProfile', {
    accountType,
    name: name.trim(),
    companyName: companyName.trim(),
    phone: phone.trim(),
    nip: nip.replace(/\D/g, ''),
  })
  if (!ok) throw new UserError(answer.error || translate('sek.CompleteSignupScreen.nieUdaloSieZalozycKonta'))
}

interface Props {
  user: NamedUser
  onLogout: () => unknown
}

/** For a login that has no profile yet. */
export function CompleteSignupScreen({ user, onLogout }: Props) {
  const { t } = useText('sek.CompleteSignupScreen')
  const [form, setForm] = useState<Signup>({
    accountType: 'individual',
    name: user.displayName ?? '',
    companyName: '',
    nip: '',
    phone: '',
  })
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState('')

  const bound = (field: keyof Signup) => ({
    value: form[field],
    onChange: (value: string) => setForm((before) => ({ ...before, [field]: value })),
  })

  function showFailure(failure: unknown) {
    setError(errorMessage(explainOffline(failure)) || t('cosPoszloNieTakSprobujJeszcze'))
    setBusy(false)
  }

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (busy) return
    setError('')
    setBusy(true)
    register(form).then(() => location.reload(), showFailure)
  }

  return (
    <GateCard
      wide
      mark={<LogoMark size={48} />}
      title={t('jeszczeDwieRzeczy')}
      text={
        <>
          {t('zalogowalesSieJako')} <b className="text-text">{user.email}</b>
          {t('zanimWejdzieszPowiedzJakPracujeszOd')}
        </>
      }
      below={
        <Button variant="ghost" onClick={() => onLogout()}>
          {t('toNieMojeKontoWyloguj')}
        </Button>
      }
    >
      <form onSubmit={handleSubmit} className="flex flex-col gap-4">
        <AccountTypeChoice {...bound('accountType')} />
        <SpokenField
          label={t('imieINazwisko')}
          tryb="imie"
          limit={120}
          placeholder={t('npJanKowalski')}
          autoComplete="name"
          autoFocus
          {...bound('name')}
        />
        {form.accountType === 'agency' && (
          <FormGrid>
            <SpokenField
              label={t('nazwaBiura')}
              tryb="imie"
              limit={160}
              placeholder={t('npBiuroLipowa')}
              {...bound('companyName')}
            />
            <SpokenField
              label={t('nipOpcjonalnie')}
              tryb="nip"
              limit={13}
              placeholder={t('dziesiecCyfr')}
              inputMode="numeric"
              {...bound('nip')}
            />
          </FormGrid>
        )}
        <SpokenField
          label={t('telefonOpcjonalnie')}
          tryb="telefon"
          limit={24}
          placeholder={t('npTelefon')}
          type="tel"
          autoComplete="tel"
          {...bound('phone')}
        />
        {error && <Banner tone="danger">{error}</Banner>}
        <Button type="submit" variant="primary" size="touch" block busy={busy} icon={busy ? LoaderCircle : undefined}>
          {t(busy ? 'zakladamKonto' : 'wejdzDoSystemu')}
        </Button>
      </form>
    </GateCard>
  )
}

function AccountTypeChoice({ value, onChange }: { value: string; onChange: (type: string) => void }) {
  const { t } = useText()
  return (
    <div role="radiogroup" aria-label={t('sek.CompleteSignupScreen.jakPracujesz')} className="grid grid-cols-2 gap-3">
      {accountTypes.map((type) => (
        <label
          key={type.value}
          className="panel cursor-pointer p-3 transition hover:bg-fill has-checked:border-accent has-checked:bg-accent-soft"
        >
          <span className="mb-2 flex justify-between text-muted">
            <type.icon size={20} />
            <input
              type="radio"
              name="accountType"
              checked={type.value === value}
              onChange={() => onChange(type.value)}
              className="tick"
            />
          </span>
          <span className="block font-semibold">{t(type.title)}</span>
          <span className="caption block">{t(type.text)}</span>
        </label>
      ))}
    </div>
  )
}

interface SpokenFieldProps extends TextInputProps {
  label: string
  tryb: TrybDyktowania
  /** For what is dictated; typing has none. */
  limit: number
  value: string
  onChange: (text: string) => void
}

function SpokenField({ label, tryb, limit, ...input }: SpokenFieldProps) {
  return (
    <Field label={label}>
      <DictationField
        tryb={tryb}
        onTekst={(spoken) => input.onChange(appendDictation(input.value, spoken, tryb, limit))}
      >
        <TextInput {...input} />
      </DictationField>
    </Field>
  )
}
