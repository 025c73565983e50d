import { type SetStateAction, useCallback, useEffect, useRef, useState } from 'react'
import { changedValues } from '@/core/merging/changedValues'
import type { CampaignScenario, EmailAccent, EmailTemplate } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import type { SetToast } from '@/ui/toastMessage'
import { translate } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { db, readDocument, removeField, setDocument } from '@/platform/database'
import { useDocument } from '@/ui/useLive'
import { useNewest } from '@/ui/useNewest'
import { writeSoon } from '@/ui/writeSoon'
import { defaultTemplate, emptyTemplate, layOver, openTemplate } from './studioTemplate'

const autosaveMs = 1500

export interface StudioSettings {
  senderDisplayName: string
  accentColor: EmailAccent
}

export function useStudioSettings(user: SessionUser, setAiToast: SetToast) {
  const path = ['mail_agent_settings', user.uid]
  const { record } = useDocument<StudioSettings>(path)
  const settings: StudioSettings = {
    senderDisplayName: record?.senderDisplayName ?? '',
    accentColor: record?.accentColor || 'default',
  }
  async function saveStudioSettings(patch: Partial<StudioSettings>) {
    try {
      // Merged: the stored settings may not have come yet.
      await setDocument(db, path, patch, { merge: true })
    } catch (error) {
      setAiToast({ type: 'error', message: translate('emailStudio.errorSystem', { error: errorMessage(error) }) })
    }
  }
  const ownName = user.displayName || user.name || user.email || 'Agent KELVO'
  return { settings, saveStudioSettings, ownName, senderName: settings.senderDisplayName.trim() || ownName }
}

type Loading = 'loading' | 'ready' | 'failed'

/** The agent's template of each scenario. What he changes is stored by itself, also when he moves on at once. */
export function useWorkingTemplate({ uid, email }: Pick<SessionUser, 'uid' | 'email'>) {
  const [scenario, setScenario] = useState<CampaignScenario>('WELCOME')
  const [template, setTemplate] = useState<EmailTemplate>(emptyTemplate)
  const [state, setState] = useState<Loading>('loading')
  const [attempt, setAttempt] = useState(0)
  const [isAutosaved, setIsAutosaved] = useState(false)
  /** As last read or sent; a write may fail after the next scenario was opened. */
  const storedTexts = useRef<Partial<Record<CampaignScenario, string>>>({})
  /** The stored records themselves: what is written is where the screen differs from them. */
  const records = useRef<Partial<Record<CampaignScenario, EmailTemplate>>>({})
  const waiting = useRef<(() => unknown) | null>(null)
  const opened = useNewest(scenario)

  useEffect(() => {
    let isCurrent = true
    readDocument<EmailTemplate>(db, templatePath(uid, scenario)).then(
      (stored) => {
        if (!isCurrent) return
        const { id: _id, ...record } = stored ?? { id: '' }
        records.current[scenario] = record
        setTemplate((onScreen) => {
          const next = layOver(onScreen, stored ? openTemplate(stored, email) : defaultTemplate(scenario, email))
          storedTexts.current[scenario] = stored ? JSON.stringify(next) : ''
          return next
        })
        setState('ready')
      },
      () => isCurrent && setState('failed'),
    )
    return () => {
      isCurrent = false
    }
  }, [uid, email, scenario, attempt])

  const store = useCallback(
    async (next: EmailTemplate) => {
      waiting.current = null
      // The studio may be open on another device, with other changes.
      const before = records.current[scenario] ?? {}
      const removed = Object.keys(before).filter((name) => !(name in next))
      const changes = {
        ...changedValues(before, next),
        ...Object.fromEntries(removed.map((name) => [name, removeField()])),
      }
      // Before the answer: what is taken back while this is on its way would seem to be stored already.
      records.current[scenario] = next
      storedTexts.current[scenario] = JSON.stringify(next)
      try {
        await setDocument(db, templatePath(uid, scenario), changes, { merge: true })
      } catch (error) {
        records.current[scenario] = before
        storedTexts.current[scenario] = ''
        throw error
      }
    },
    [uid, scenario],
  )

  const saveNow = useCallback(() => void waiting.current?.(), [])
  // Before the next effect ends, which gives up what is waiting.
  useEffect(() => saveNow, [saveNow])
  useEffect(() => {
    if (state !== 'ready' || JSON.stringify(template) === storedTexts.current[scenario]) return
    const write = () =>
      store(template).then(
        () => setIsAutosaved(true),
        (error) => console.warn('[Email Studio] Nie udało się zapisać szkicu:', errorMessage(error)),
      )
    const writing = writeSoon(write, autosaveMs)
    waiting.current = writing.now
    return writing.cancel
  }, [template, state, store, scenario])

  /** What comes late is not laid into the letter of a campaign that was opened since. */
  function change(next: SetStateAction<EmailTemplate>) {
    if (opened.current === scenario) setTemplate(next)
  }
  function load(next: CampaignScenario) {
    if (next === scenario) return
    saveNow()
    waiting.current = null
    setState('loading')
    setScenario(next)
  }
  function retry() {
    setState('loading')
    setAttempt((count) => count + 1)
  }
  return { scenario, load, template, setTemplate: change, store, state, retry, isAutosaved }
}

const templatePath = (uid: string, scenario: CampaignScenario) => ['mail_templates_agents', `${uid}_${scenario}`]
