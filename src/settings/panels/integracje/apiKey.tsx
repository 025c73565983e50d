/*
 * Issues an office API key and shows how to send a lead with it. The fresh key lives in component
 * state, and both the banner and the curl example are drawn from it. Without one, the card shows
 * the known ending from the office record and the example carries a placeholder.
 */
import { KeyRound } from 'lucide-react'
import { useState } from 'react'
import { functionsBaseUrl, publicUrl } from '@/core/settings'
import { errorMessage } from '@/core/texts/userError'
import { callFunction, explainOffline } from '@/platform/callFunction'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { CopyButton } from '@/ui/CopyButton'
import { Fact } from '@/ui/Fact'
import { useText } from '@/ui/useText'
import { runsOffice, type SettingsPanel, type SettingsProps } from '../../settingsPanel'

/**
 * Resolved against publicUrl, so a relative functionsBaseUrl still gives a full address that works
 * outside the app; an absolute one keeps its own host.
 */
const inboundLeadUrl = () => new URL(`${functionsBaseUrl}/inboundLead`, publicUrl).href

/**
 * The JSON stands inside single quotes in the shell command, so the sample values must contain no
 * apostrophe. Each line but the last ends in a backslash, which lets the command be pasted whole.
 */
function exampleOf(key: string): string {
  const lead = {
    firstName: 'Anna',
    lastName: 'Kowalska',
    phone: '501234567',
    source: 'Strona WWW',
    notes: 'Ubezpieczenie domu',
  }
  return [
    `curl -X POST '${inboundLeadUrl()}' \\`,
    `  -H 'Authorization: Bearer ${key}' \\`,
    "  -H 'Content-Type: application/json' \\",
    `  -d '${JSON.stringify(lead)}'`,
  ].join('\n')
}

function ApiKey({ userOrgId, orgData, requestConfirm, setAiToast }: SettingsProps) {
  const { t } = useText()
  // Held in this component's state alone, so the full key is gone once the panel unmounts.
  const [key, setKey] = useState('')
  const known = orgData?.apiKeyKoniec

  // A refusal or an answer without a key is thrown into the same catch as a broken connection, so
  // all failures end in one toast. If errorMessage yields no text, the general sentence is shown.
  async function issue() {
    try {
      const { ok, answer } = await callFunction<{ klucz: string }>('kluczApiBiura', { orgId: userOrgId })
      if (!ok || !answer.klucz) throw new Error(answer.message)
      setKey(answer.klucz)
    } catch (error) {
      setAiToast({
        type: 'error',
        message: errorMessage(explainOffline(error)) || t('sek.SettingsView.nieUdaloSieZapisacUstawienia'),
      })
    }
  }

  // A first key is issued straight away. When one is already known, a new one replaces it, so a
  // confirmation marked as danger comes first.
  const ask = () => (known ? requestConfirm(t('settings.apiReplace'), issue, 'danger') : void issue())
  const example = exampleOf(key || t('sek.SettingsView.twojKluczApi'))

  return (
    <Card icon={KeyRound} title={t('settings.apiTitle')} text={t('settings.apiDesc')}>
      <div className="flex flex-col gap-3">
        {key ? (
          <Banner tone="success" title={t('settings.apiOnce')} action={<CopyButton text={key} />}>
            <code className="wrap-anywhere">{key}</code>
          </Banner>
        ) : (
          <Fact label={t('settings.apiKey')}>{known ? `…${known}` : t('settings.apiNone')}</Fact>
        )}
        <Button className="self-start" onClick={ask}>
          {known ? t('settings.apiNew') : t('settings.apiFirst')}
        </Button>
        <Fact label={t('settings.apiAddress')} actions={<CopyButton text={inboundLeadUrl()} />}>
          <code className="wrap-anywhere">{inboundLeadUrl()}</code>
        </Fact>
        <div>
          <div className="mb-1 flex items-center justify-between">
            <span className="caption">{key ? t('settings.apiExample') : t('settings.apiExampleKeyless')}</span>
            <CopyButton text={example} />
          </div>
          <pre tabIndex={0} className="overflow-x-auto rounded-lg bg-fill p-3 text-xs">
            {example}
          </pre>
        </div>
      </div>
    </Card>
  )
}

export default { order: 10, when: runsOffice, Panel: ApiKey } satisfies SettingsPanel
