/*
 * Lets the user type a phone number and shows what the check says about it. The button and the
 * Enter key both lead to check, which clears the old result, runs the request under the busy flag
 * and stores the answer. Verdict then turns that answer into a badge, a summary and links.
 * Failures need no separate path here, because they arrive as an ordinary NumberCheck.
 */
import { Phone, ShieldQuestionMark } from 'lucide-react'
import { useState } from 'react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Pairs } from '@/ui/Pairs'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { handleCheckSpamNumber, isCheckable, type NumberCheck, type WebPage } from './checkNumber'

/**
 * Needs an entry for every verdict a NumberCheck can carry, since Verdict looks it up without a
 * fallback. The const assertion keeps tones and label keys as literal types.
 */
const verdictLooks = {
  SAFE: { tone: 'success', labelKey: 'spamShield.verdictSafe' },
  SPAM: { tone: 'warning', labelKey: 'spamShield.verdictSpam' },
  DANGEROUS: { tone: 'danger', labelKey: 'spamShield.verdictDangerous' },
  NEUTRAL: { tone: 'neutral', labelKey: 'spamShield.verdictNeutral' },
} as const

export function NumberShieldPanel() {
  const { t } = useText()
  const [number, setNumber] = useState('')
  const [result, setResult] = useState<NumberCheck | null>(null)
  const [isChecking, run] = useBusy()

  function check() {
    // The button is already disabled in these cases, but Enter in the field calls this function
    // directly.
    if (isChecking || !isCheckable(number)) return
    // Cleared first, so that the verdict on the previous number does not stand beside the new one
    // while the request runs.
    setResult(null)
    // The check turns its own failures into a result, so there is something to show after a
    // refusal too.
    void run(async () => setResult(await handleCheckSpamNumber(number)))
  }

  return (
    <Card icon={ShieldQuestionMark} title={t('settings.spamShieldTitle')} text={t('settings.spamShieldDesc')}>
      <div className="flex gap-2">
        <TextInput
          type="tel"
          icon={Phone}
          className="max-w-64 flex-1"
          aria-label={t('spamShield.phonePlaceholder')}
          placeholder={t('spamShield.phonePlaceholder')}
          value={number}
          onChange={setNumber}
          onEnter={check}
        />
        <Button size="lg" busy={isChecking} disabled={!isCheckable(number)} onClick={check}>
          {t('settings.spamCheck')}
        </Button>
      </div>
      <div aria-live="polite">{result && <Verdict {...result} />}</div>
    </Card>
  )
}

/**
 * Parts without content are left out: a riskScore of 0 hides the risk caption, and an empty
 * foundSources hides its heading. The direct links are still listed then, so the user can search
 * by hand.
 */
function Verdict({
  verdict,
  riskScore,
  owner,
  activityType,
  reportsCount,
  summary,
  foundSources,
  directLinks,
}: NumberCheck) {
  const { t } = useText()
  const { tone, labelKey } = verdictLooks[verdict]

  return (
    <div className="mt-4 flex flex-col gap-3 border-t pt-4">
      <div className="flex flex-wrap items-center gap-2">
        <strong className="font-semibold">{owner}</strong>
        <Badge tone={tone}>{t(labelKey)}</Badge>
        {riskScore > 0 && <span className="caption">{t('spamShield.risk', { score: riskScore })}</span>}
      </div>
      <p className="text-soft">{summary}</p>
      <Pairs
        pairs={[
          [t('spamShield.activity'), activityType],
          [t('spamShield.reports'), reportsCount],
        ]}
      />
      {foundSources.length > 0 && <h4 className="caption -mb-2">{t('spamShield.foundSources')}</h4>}
      <Links pages={[...foundSources, ...directLinks]} />
    </div>
  )
}

/**
 * Keyed by position because two sources may share an address; the links are not reordered or
 * edited in place, so the index is enough.
 */
function Links({ pages }: { pages: WebPage[] }) {
  return (
    <div className="flex flex-wrap gap-x-4 gap-y-1 text-sm">
      {pages.map(({ title, url }, n) => (
        <a key={n} className="link" href={url} target="_blank" rel="noopener noreferrer">
          {title}
        </a>
      ))}
    </div>
  )
}
