// The switches of the two features that are opened step by step. Each is read once for the life of the page.
import { useEffect, useState } from 'react'
import { systemConfigPath } from '@/core/database/paths'
import type { SystemConfig } from '@/core/records/systemConfig'
import { hasPilotAccess, type PilotApplicant } from '@/core/people/rollout'
import { splitListText } from '@/core/texts/textTools'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { type Database, readDocument, setDocument } from './database'

export type KonfiguracjaPilotaSzkod = NonNullable<SystemConfig['pilotSzkody']>
export type KonfiguracjaPaneluKlienta = NonNullable<SystemConfig['panelKlienta']>
type Config = KonfiguracjaPilotaSzkod & KonfiguracjaPaneluKlienta

function rolloutSwitch(field: 'pilotSzkody' | 'panelKlienta', ownFlag: 'pelny' | 'luki') {
  let cached: Promise<Config> | undefined
  let hasBeenRead = false

  function read(db: Database): Promise<Config> {
    cached ??= readDocument<SystemConfig>(db, systemConfigPath()).then(
      (config) => {
        hasBeenRead = true
        return config?.[field] || {}
      },
      (error: unknown) => {
        cached = undefined
        throw error
      },
    )
    return cached
  }

  /** Never fails: a switch that cannot be read admits nobody, and is read again next time. */
  const load = (db: Database): Promise<Config> => read(db).catch(() => ({}))

  /** Refuses until the switch has been read: a panel that showed empty lists would wipe the stored ones. */
  async function save(db: Database, config: Config): Promise<Config> {
    if (!hasBeenRead) throw new UserError(translate('sek.rolloutSwitches.nieOdczytanoUstawien'))
    const saved = {
      wszyscy: config.wszyscy === true,
      [ownFlag]: config[ownFlag] === true,
      biura: splitListText(config.biura?.join(',')),
      konta: splitListText(config.konta?.join(',').toLowerCase()),
    }
    await setDocument(db, systemConfigPath(), { [field]: saved }, { merge: true })
    cached = Promise.resolve(saved)
    return saved
  }

  /** The server adds whoever has changed offices, so what is edited is what stands there now. */
  function readToEdit(db: Database): Promise<Config> {
    cached = undefined
    return read(db)
  }

  return { read: readToEdit, load, save }
}

export const {
  read: readClaimsPilotConfig,
  load: loadClaimsPilotConfig,
  save: saveClaimsPilotConfig,
} = rolloutSwitch('pilotSzkody', 'pelny')
export const {
  read: readClientPanelConfig,
  load: loadClientPanelConfig,
  save: saveClientPanelConfig,
} = rolloutSwitch('panelKlienta', 'luki')

interface AccessQuestion extends Pick<PilotApplicant, 'orgId' | 'superAdmin'> {
  db: Database | null | undefined
  user: { email?: string | null } | null | undefined
}

type Level = Pick<PilotApplicant, 'tryb'>

function useAccess(
  load: (db: Database) => Promise<Config>,
  { db, user, orgId, superAdmin, tryb = 'pelny' }: AccessQuestion & Level,
): boolean | null {
  const [konfig, setKonfig] = useState<Config>()
  const isAlwaysAdmitted = Boolean(superAdmin) && tryb !== 'pelny'
  const source = user && !isAlwaysAdmitted ? db : null
  const email = user?.email

  useEffect(() => {
    if (!source) return
    let isWanted = true
    void load(source).then((loaded) => isWanted && setKonfig(loaded))
    return () => {
      isWanted = false
    }
  }, [load, source, email, orgId])

  if (!source) return isAlwaysAdmitted
  return konfig ? hasPilotAccess({ superAdmin, email, orgId, konfig, tryb }) : null
}

/** Null while the switch is being read. */
export function useClaimsPilotAccess(question: AccessQuestion & Level): boolean | null {
  return useAccess(loadClaimsPilotConfig, question)
}

/** Null while the switch is being read. */
export function useClientPanelAccess(question: AccessQuestion): boolean | null {
  return useAccess(loadClientPanelConfig, { ...question, tryb: 'pomocnik' })
}
