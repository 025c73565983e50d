/*
 * Lets a super admin open two features gradually, either to all or to chosen offices and accounts.
 * Rollout loads the offices and accounts once for both cards and gives each RolloutSwitch its own
 * pair of read and save functions. A card reads its configuration, lets it be edited as a local
 * draft, and writes it when the save button is pressed. Admitted edits one list of ids inside that
 * draft.
 */
import { Rocket } from 'lucide-react'
import { useEffect, useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, organizationsCollection, usersCollection } from '@/core/database/paths'
import { officeName } from '@/core/people/officeName'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { errorMessage } from '@/core/texts/userError'
import { db } from '@/platform/database'
import {
  readClaimsPilotConfig,
  readClientPanelConfig,
  saveClaimsPilotConfig,
  saveClientPanelConfig,
} from '@/platform/rolloutSwitches'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { Combobox } from '@/ui/Combobox'
import { Field } from '@/ui/Field'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { type Option, toldApart } from '@/ui/option'
import { StoredFields } from '@/ui/StoredFields'
import { Switch } from '@/ui/Switch'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

/**
 * Derived from the claims pilot's reader but used for both features, so it has to cover the extra
 * switches of both.
 */
type Config = Awaited<ReturnType<typeof readClaimsPilotConfig>>

/**
 * The value holds stored ids, not labels. Changes are reported as a new array; the given one is
 * never altered.
 */
interface AdmittedProps {
  label: string
  options: readonly Option[]
  value: readonly string[]
  onChange: (value: string[]) => void
}

/** Who is chosen stands above the list. One whom the list doesn't know shows as he was stored. */
function Admitted({ label, options, value, onChange }: AdmittedProps) {
  // The fallback also covers the time before the offices or accounts have loaded, when no id finds
  // its option.
  const labelOf = (id: string) => options.find((option) => option.value === id)?.label ?? id
  // Those already chosen are taken out of the options, so an id can't be picked twice. The
  // combobox only adds, so its own value stays blank and a blank pick is ignored; removing is done
  // by clicking a chip.
  return (
    <Field label={label}>
      <Combobox
        options={options.filter((option) => !value.includes(option.value))}
        value=""
        onChange={(id) => id && onChange([...value, id])}
      />
      {value.length > 0 && (
        <div className="mt-2 flex flex-wrap gap-1.5">
          {value.map((id) => (
            <Chip key={id} removable onClick={() => onChange(value.filter((one) => one !== id))}>
              {labelOf(id)}
            </Chip>
          ))}
        </div>
      )}
    </Field>
  )
}

interface SwitchProps extends Pick<SettingsProps, 'setAiToast'> {
  offices: readonly Option[]
  accounts: readonly Option[]
  title: string
  text: string
  /** A second switch that only this feature has. */
  extra: { name: 'pelny' | 'luki'; label: string }
  /**
   * This is an effect dependency, so it must stay the same function between renders. An inline
   * arrow here would read again after each render and overwrite unsaved edits.
   */
  read: typeof readClaimsPilotConfig
  save: typeof saveClaimsPilotConfig
}

function RolloutSwitch({ title, text, extra, read, save, offices, accounts, setAiToast }: SwitchProps) {
  const { t } = useText('settings')
  // Null until the first successful read; afterwards it is the draft that the controls edit.
  const [config, setConfig] = useState<Config | null>(null)
  // Counts the attempts to read; raising it runs the effect again.
  const [round, setRound] = useState(0)
  // Remembers which attempt failed. At the start 0 differs from -1, so the skeleton shows. If
  // attempt 0 fails, both are 0 and the retry appears; pressing it makes round 1, which differs
  // from 0, and the skeleton is back without any reset.
  const [failedRound, setFailedRound] = useState(-1)
  useEffect(() => {
    read(db).then(
      (loaded) => {
        setConfig(loaded)
      },
      () => setFailedRound(round),
    )
  }, [read, round])
  // All hooks stand above this early return, as React needs them called in the same order on each
  // render.
  if (!config) {
    return (
      <Card icon={Rocket} title={title} text={text}>
        {failedRound === round ? <LoadFailed onRetry={() => setRound(round + 1)} /> : <Skeleton />}
      </Card>
    )
  }

  // The draft is replaced by what save returns, so the card shows the stored form. On failure the
  // draft stays, and the user can try again.
  async function store() {
    try {
      const saved = await save(db, { ...config })
      setConfig(saved)
      setAiToast({ type: 'success', message: t('rolloutSaved') })
    } catch (error) {
      setAiToast({ type: 'error', message: errorMessage(error) })
    }
  }

  // Opening the feature to all hides the two lists but leaves them in the draft, so they reappear
  // unchanged when the switch goes back.
  return (
    <Card icon={Rocket} title={title} text={text}>
      <StoredFields className="flex flex-col gap-3">
        <Switch
          label={t('rolloutAll')}
          checked={config.wszyscy}
          onChange={(wszyscy) => setConfig({ ...config, wszyscy })}
        />
        <Switch
          label={extra.label}
          checked={config[extra.name]}
          onChange={(isOn) => setConfig({ ...config, [extra.name]: isOn })}
        />
        {!config.wszyscy && (
          <>
            <Admitted
              label={t('rolloutOffices')}
              options={offices}
              value={config.biura ?? []}
              onChange={(biura) => setConfig({ ...config, biura })}
            />
            <Admitted
              label={t('rolloutAccounts')}
              options={accounts}
              value={config.konta ?? []}
              onChange={(konta) => setConfig({ ...config, konta })}
            />
          </>
        )}
        <Button className="self-start" variant="primary" onClick={store}>
          {t('rolloutSave')}
        </Button>
      </StoredFields>
    </Card>
  )
}

/** Two features are opened step by step, to some offices and accounts first. */
function Rollout({ setAiToast }: SettingsProps) {
  const { t } = useText('settings')
  // The id serves as a hint beside the office name, which helps where two offices share a name.
  const offices = toldApart(
    useList<Organization>([organizationsCollection]).records.map((office) => ({
      value: office.id,
      label: officeName(office),
      hint: office.id,
    })),
  )
  // Accounts are identified by normalised email, not by user id, so entries in konta must have
  // that same form to find their label here.
  const accounts = toldApart(
    useList<UserProfile>(dataPath(usersCollection)).records.map(({ name, email }) => ({
      value: toLowerTrimmed(email),
      label: name || email,
      hint: email,
    })),
  )
  const choice = { offices, accounts, setAiToast }
  return (
    <>
      <RolloutSwitch
        title={t('claimsPilotTitle')}
        text={t('claimsPilotDesc')}
        extra={{ name: 'pelny', label: t('claimsPilotFull') }}
        read={readClaimsPilotConfig}
        save={saveClaimsPilotConfig}
        {...choice}
      />
      <RolloutSwitch
        title={t('clientPanelTitle')}
        text={t('clientPanelDesc')}
        extra={{ name: 'luki', label: t('clientPanelGaps') }}
        read={readClientPanelConfig}
        save={saveClientPanelConfig}
        {...choice}
      />
    </>
  )
}

export default { order: 90, when: ({ user }) => isSuperAdminEmail(user.email), Panel: Rollout } satisfies SettingsPanel
