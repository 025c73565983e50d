/*
 * Edits the texts sent automatically by SMS: which scenarios are on, in what tone or own wording,
 * and under whose name. The stored user becomes one draft per scenario, and from each draft textOf
 * picks the template that the preview, the warnings and the save all work on. Saving first checks
 * the texts, then writes only the scenarios that differ from the opened ones, in a single update
 * of the user's record. Length and emptiness are judged on every scenario switched on, but a
 * missing phone and unknown marks only on changed ones.
 */
import { MessageSquareText } from 'lucide-react'
import { userPath } from '@/core/database/paths'
import {
  fillSmsText,
  lacksPhone,
  longestSms,
  ownPhone,
  readySmsText,
  type SmsScenario,
  smsScenarios,
  smsTextOf,
  type SmsTone,
  smsTokens,
  unknownToken,
} from '@/core/contact/smsAutomations'
import { changedValues } from '@/core/merging/changedValues'
import type { UserProfile } from '@/core/records/user'
import { smsCount } from '@/core/contact/smsText'
import { hasSms } from '@/core/settings'
import { nowIso } from '@/core/time/today'
import { db, updateDocument } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { Segments } from '@/ui/Segments'
import { StoredFields } from '@/ui/StoredFields'
import { Switch } from '@/ui/Switch'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

/**
 * Choosing 'own' keeps what was written before, or starts from the ready text if nothing was.
 * Choosing a tone replaces only the ready text, so the user's own wording survives switching back
 * and forth.
 */
type Choice = SmsTone | 'own'

interface Draft {
  isOn: boolean
  choice: Choice
  /** What he has written himself. */
  text: string
  /** The ready text of the chosen tone: the stored one, until he chooses anew. */
  ready: string
}

/**
 * Each pair is title first, then description, and is read by position in the panel.
 */
const titleKeys: Record<SmsScenario, [title: string, description: string]> = {
  Welcome: ['settings.smsScenarioWelcomeTitle', 'settings.smsScenarioWelcomeDesc'],
  NoContact: ['settings.smsScenarioNoContactTitle', 'settings.smsScenarioNoContactDesc'],
  MeetingReminder: ['settings.smsScenarioMeetingTitle', 'settings.smsScenarioMeetingDesc'],
  Birthday: ['settings.smsScenarioBirthdayTitle', 'settings.smsScenarioBirthdayDesc'],
  PolicyRenewal: ['settings.smsScenarioRenewalTitle', 'settings.smsScenarioRenewalDesc'],
}

function storedDraft(user: Partial<UserProfile>, scenario: SmsScenario): Draft {
  // A scenario without a stored tone starts as 'formal_light'.
  const choice = (user.smsTones?.[scenario] ?? 'formal_light') as Choice
  const ready = choice === 'own' ? '' : smsTextOf(user, scenario)
  // The own text is filled from smsTexts whatever the tone. A save stores the effective text there
  // for ready tones too, so after saving 'formal_light' and reopening, a switch to 'own' starts
  // from that saved wording. A flag that is missing counts as off.
  return { isOn: user[`auto${scenario}`] === true, choice, text: user.smsTexts?.[scenario] ?? '', ready }
}

/**
 * Own text of spaces alone becomes '', which the emptiness check then refuses if the scenario is
 * on. The ready text is kept in the draft but ignored while 'own' is chosen.
 */
const textOf = ({ choice, text, ready }: Draft) => (choice === 'own' ? text.trim() : ready)

function SmsAutomations({ user, setAiToast }: SettingsProps) {
  const { t } = useText()
  const stored = Object.fromEntries(smsScenarios.map((scenario) => [scenario, storedDraft(user, scenario)]))
  const [sender, setSender] = useDraft(null, '', user.smsSenderName ?? '')
  const [drafts, setDrafts, { opened, startAnew }] = useDraft(null, '', stored as Record<SmsScenario, Draft>)
  // Sample values for the preview only. The name falls from the typed sender to the user's name
  // and then to a made-up one. The made-up phone keeps the preview readable, so a missing number
  // has to be told separately through lacksPhone.
  const sample = {
    agent: sender.trim() || user.name || 'Jan Nowak',
    full: 'Anna Kowalska',
    phone: ownPhone(user) || '501 234 567',
  }
  const preview = (scenario: SmsScenario) => fillSmsText(textOf(drafts[scenario]), sample)
  // Used only for texts within longestSms; a longer one gets the fixed warning in the preview
  // instead.
  const costOf = (text: string) =>
    smsCount(text) > 1 ? t('settings.smsSeveral', { n: smsCount(text) }) : t('settings.smsOneSms')
  // The filled text is measured, not the template, because marks such as {imie} take a different
  // length once replaced. Scenarios that are off may hold a text that is too long or empty without
  // blocking the save.
  const isTooLong = smsScenarios.some((scenario) => drafts[scenario].isOn && preview(scenario).length > longestSms)
  const isEmpty = smsScenarios.some((scenario) => drafts[scenario].isOn && !preview(scenario))

  async function save() {
    // If one text is empty and another too long, the empty one is reported.
    if (isTooLong || isEmpty)
      return setAiToast({ type: 'error', message: t(isEmpty ? 'settings.smsEmpty' : 'settings.smsTooLong') })
    // What was not changed here may have been switched on another device.
    const changed: Partial<typeof drafts> = changedValues(opened, drafts)
    // Only a scenario being left on needs the phone. One that was already on and is untouched here
    // does not stop the others from being saved.
    if (Object.values(changed).some((draft) => draft.isOn && lacksPhone(textOf(draft), user)))
      return setAiToast({ type: 'error', message: t('settings.smsNoPhone') })
    // Looks at changed scenarios even when they are off, since their texts are stored as well. The
    // first unknown mark found is named in the message.
    const unknown = Object.values(changed)
      .map((draft) => unknownToken(textOf(draft)))
      .find(Boolean)
    if (unknown) return setAiToast({ type: 'error', message: t('settings.smsUnknownToken', { token: unknown }) })
    const changes = smsScenarios.flatMap((scenario) => {
      const draft = changed[scenario]
      // True when a scenario is on but was not stored as on, or has no start time yet. So off to
      // on gets a new time, on with a time keeps the old one, and on without a time gets one even
      // if nothing else changed there. Switching off leaves the stored time alone until the
      // scenario is switched on again.
      const startsNow = drafts[scenario].isOn && !(user[`auto${scenario}`] === true && user.smsSince?.[scenario])
      // Builds pairs of field path and value. The dotted keys name one scenario inside smsTones,
      // smsTexts and smsSince, so the update does not carry whole maps with the other scenarios'
      // older values.
      return [
        ...(startsNow ? [[`smsSince.${scenario}`, nowIso()]] : []),
        ...(draft
          ? [
              [`auto${scenario}`, draft.isOn],
              [`smsTones.${scenario}`, draft.choice],
              [`smsTexts.${scenario}`, textOf(draft)],
            ]
          : []),
      ]
    })
    // If the write fails, the lines after it do not run, so the drafts stay as typed and can be
    // saved again.
    try {
      // An unchanged sender yields false, and spreading false adds no field. The comparison uses
      // the untrimmed text, so 'Ala ' over a stored 'Ala' is written once more as 'Ala'.
      await updateDocument(db, userPath(user.uid), {
        ...(sender !== (user.smsSenderName ?? '') && { smsSenderName: sender.trim() }),
        ...Object.fromEntries(changes),
      })
      // Trims the field to match what was stored, but only if it still holds what was sent: 'Ala '
      // becomes 'Ala', while a name typed during the write is kept.
      setSender((now) => (now === sender ? sender.trim() : now))
      startAnew()
      setAiToast({ type: 'success', message: t('settings.smsSaved') })
    } catch {
      setAiToast({ type: 'error', message: t('sek.SettingsView.nieUdaloSieZapisacUstawienia') })
    }
  }

  return (
    <Card icon={MessageSquareText} title={t('settings.smsTitle')} text={t('settings.smsDesc')}>
      <StoredFields className="flex flex-col gap-4">
        {!hasSms && <Banner tone="warning">{t('settings.smsNoGateway')}</Banner>}
        {hasSms && user.smsUnpaidSince && <Banner tone="warning">{t('settings.smsUnpaid')}</Banner>}
        <Field label={t('settings.smsSenderName')} hint={t('settings.smsSenderNameDesc')}>
          <TextInput
            maxLength={60}
            placeholder={t('settings.smsSenderNamePlaceholder')}
            value={sender}
            onChange={setSender}
          />
        </Field>
        {smsScenarios.map((scenario) => {
          const draft = drafts[scenario]
          // Merges into the drafts of the current render and leaves the other scenarios as they
          // are. Several fields that belong together, such as choice and ready, must go in one
          // call, because a second call in the same handler would start from the old drafts and
          // undo the first.
          const change = (changes: Partial<Draft>) => setDrafts({ ...drafts, [scenario]: { ...draft, ...changes } })
          // The filled text; the warnings about marks and phone use the unfilled template instead,
          // where the marks are still visible.
          const text = preview(scenario)
          return (
            <div key={scenario} className="border-t pt-4">
              <Switch
                label={t(titleKeys[scenario][0])}
                hint={t(titleKeys[scenario][1])}
                checked={draft.isOn}
                onChange={(isOn) => change({ isOn })}
              />
              {draft.isOn && (
                <div className="mt-3 flex flex-col gap-2">
                  <Segments
                    label={t('settings.smsTemplatesTitle')}
                    options={[
                      { value: 'formal_light', label: t('settings.toneFormalLight') },
                      { value: 'formal_strict', label: t('settings.toneFormalStrict') },
                      { value: 'own', label: t('settings.customContent') },
                    ]}
                    value={draft.choice}
                    onChange={(choice) =>
                      change(
                        choice === 'own'
                          ? { choice, text: draft.text || readySmsText(scenario) }
                          : { choice, ready: readySmsText(scenario, choice) },
                      )
                    }
                  />
                  {draft.choice === 'own' && (
                    <Field
                      label={t('settings.customTemplate')}
                      hint={`${t('settings.smsTokensLabel')} ${Object.values(smsTokens).join(', ')}`}
                    >
                      <Textarea value={draft.text} onChange={(own) => change({ text: own })} />
                    </Field>
                  )}
                  {unknownToken(textOf(draft)) && (
                    <Banner tone="warning">
                      {t('settings.smsUnknownToken', { token: unknownToken(textOf(draft)) })}
                    </Banner>
                  )}
                  {lacksPhone(textOf(draft), user) && <Banner tone="warning">{t('settings.smsNoPhone')}</Banner>}
                  <div className="rounded-lg bg-fill p-3 text-sm">
                    <p className="wrap-anywhere">{text}</p>
                    <p className={text.length > longestSms ? 'caption mt-1 text-danger-text' : 'caption mt-1'}>
                      {t('settings.smsCharsLabel', { count: text.length })} ·{' '}
                      {text.length > longestSms ? t('settings.smsTwoSms') : costOf(text)}
                    </p>
                  </div>
                </div>
              )}
            </div>
          )
        })}
        <Button className="self-start" variant="primary" onClick={save}>
          {t('settings.saveSms')}
        </Button>
      </StoredFields>
    </Card>
  )
}

export default { order: 10, Panel: SmsAutomations } satisfies SettingsPanel
