import { useCallback, useEffect, useRef, useState } from 'react'
import type { CampaignScenario, EmailAccent, EmailTemplate } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import type { SetToast } from '@/core/toastMessage'
import { translate } from '@/core/text'
import { errorMessage } from '@/core/userError'
import { db, readDocument, setDocument } from '@/platform/database'
import { useDocument } from '@/ui/useLive'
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
  const storedText = useRef('')
  const waiting = useRef<(() => void) | null>(null)

  useEffect(() => {
    let isCurrent = true
    readDocument<EmailTemplate>(db, templatePath(uid, scenario)).then(
      (stored) => {
        if (!isCurrent) return
        setTemplate((onScreen) => {
          const next = layOver(onScreen, stored ? openTemplate(stored, email) : defaultTemplate(scenario, email))
          storedText.current = stored ? JSON.stringify(next) : ''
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
      await setDocument(db, templatePath(uid, scenario), next)
      storedText.current = JSON.stringify(next)
    },
    [uid, scenario],
  )

  useEffect(() => {
    if (state !== 'ready' || JSON.stringify(template) === storedText.current) return
    const write = () =>
      void store(template).then(
        () => setIsAutosaved(true),
        (error) => console.warn('[Email Studio] Nie udało się zapisać szkicu:', errorMessage(error)),
      )
    waiting.current = write
    const timer = setTimeout(write, autosaveMs)
    return () => clearTimeout(timer)
  }, [template, state, store])

  const saveNow = useCallback(() => waiting.current?.(), [])
  useEffect(() => saveNow, [saveNow])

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
  return { scenario, load, template, setTemplate, store, state, retry, isAutosaved }
}

const templatePath = (uid: string, scenario: CampaignScenario) => ['mail_templates_agents', `${uid}_${scenario}`]
