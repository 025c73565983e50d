import { Rocket } from 'lucide-react'
import { useEffect, useState } from 'react'
import { isSuperAdminEmail } from '@/core/people/roles'
import { errorMessage } from '@/core/userError'
import { db } from '@/platform/database'
import {
  readClaimsPilotConfig,
  readClientPanelConfig,
  saveClaimsPilotConfig,
  saveClientPanelConfig,
} from '@/platform/rolloutSwitches'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { Switch } from '@/ui/Switch'
import { Textarea } from '@/ui/Textarea'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

type Config = Awaited<ReturnType<typeof readClaimsPilotConfig>>

interface SwitchProps extends Pick<SettingsProps, 'setAiToast'> {
  title: string
  text: string
  /** A second switch that only this feature has. */
  extra: { name: 'pelny' | 'luki'; label: string }
  read: typeof readClaimsPilotConfig
  save: typeof saveClaimsPilotConfig
}

function RolloutSwitch({ title, text, extra, read, save, setAiToast }: SwitchProps) {
  const { t } = useText('settings')
  const [config, setConfig] = useState<Config | null>(null)
  const [lists, setLists] = useState({ biura: '', konta: '' })
  const [round, setRound] = useState(0)
  const [failedRound, setFailedRound] = useState(-1)
  useEffect(() => {
    read(db).then(
      (loaded) => {
        setConfig(loaded)
        setLists({ biura: (loaded.biura ?? []).join('\n'), konta: (loaded.konta ?? []).join('\n') })
      },
      () => setFailedRound(round),
    )
  }, [read, round])
  if (!config) {
    return (
      <Card icon={Rocket} title={title} text={text}>
        {failedRound === round ? <LoadFailed onRetry={() => setRound(round + 1)} /> : <Skeleton />}
      </Card>
    )
  }

  async function store() {
    try {
      const saved = await save(db, { ...config, biura: lists.biura.split('\n'), konta: lists.konta.split('\n') })
      setConfig(saved)
      setAiToast({ type: 'success', message: t('rolloutSaved') })
    } catch (error) {
      setAiToast({ type: 'error', message: errorMessage(error) })
    }
  }

  return (
    <Card icon={Rocket} title={title} text={text}>
      <div className="flex flex-col gap-3">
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
            <Field label={t('rolloutOffices')} hint={t('rolloutListHint')}>
              <Textarea longest={Infinity} value={lists.biura} onChange={(biura) => setLists({ ...lists, biura })} />
            </Field>
            <Field label={t('rolloutAccounts')} hint={t('rolloutListHint')}>
              <Textarea longest={Infinity} value={lists.konta} onChange={(konta) => setLists({ ...lists, konta })} />
            </Field>
          </>
        )}
        <Button className="self-start" variant="primary" onClick={store}>
          {t('rolloutSave')}
        </Button>
      </div>
    </Card>
  )
}

/** Two features are opened step by step, to some offices and accounts first. */
function Rollout({ setAiToast }: SettingsProps) {
  const { t } = useText('settings')
  return (
    <>
      <RolloutSwitch
        title={t('claimsPilotTitle')}
        text={t('claimsPilotDesc')}
        extra={{ name: 'pelny', label: t('claimsPilotFull') }}
        read={readClaimsPilotConfig}
        save={saveClaimsPilotConfig}
        setAiToast={setAiToast}
      />
      <RolloutSwitch
        title={t('clientPanelTitle')}
        text={t('clientPanelDesc')}
        extra={{ name: 'luki', label: t('clientPanelGaps') }}
        read={readClientPanelConfig}
        save={saveClientPanelConfig}
        setAiToast={setAiToast}
      />
    </>
  )
}

export default { order: 90, when: ({ user }) => isSuperAdminEmail(user.email), Panel: Rollout } satisfies SettingsPanel
