import { Send, X } from 'lucide-react'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import { newId } from '@/core/database/ids'
import { policyStatuses, policyTitle } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { PolicyStatusId } from '@/core/records/policy'
import { translate, withColon } from '@/core/texts/text'
import { setAiToast } from '@/ui/aiToast'
import { useDraftDictation } from '@/leads/card/useDraftDictation'
import { Card } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { classes } from '@/ui/classes'
import { MicToggle } from '@/ui/dictation/MicToggle'
import { IconButton } from '@/ui/IconButton'
import { Textarea } from '@/ui/Textarea'
import { softTones, toneColor } from '@/ui/tones'
import { useNewest } from '@/ui/useNewest'
import { useText } from '@/ui/useText'
import type { ChangeForm, ClientForm } from './clientForm'
import { addPanelEntry, editPanelEntry, emptyPanel, type PanelDraft, panelText, withMode, withText } from './panelEntry'

export interface NoteActions {
  /** Gives the text itself when it has nothing better. */
  rewriteVoiceNote: (text: string, lead: Lead) => Promise<string>
  /** Looks in a note for appointments. It works on the stored client at once. */
  analyzeTextForCalendar: (text: string, leadId: string, noteAlreadySaved: boolean, redactNote: boolean) => unknown
}

interface Props extends NoteActions {
  panel: PanelDraft
  onChange: (change: (panel: PanelDraft) => PanelDraft) => void
  form: ClientForm
  edit: (change: ChangeForm) => void
  author: string
  /** Null for a client who is not stored yet. */
  leadId: string | null
}

const longestUnread = 5

/** A note or a change of the policy's status, typed or dictated. */
export function OperationalPanel({ panel, onChange, form, edit, author, leadId, ...ai }: Props) {
  const { t } = useText('portfolio')
  const policy = form.policies.find(({ id }) => id === panel.policyId)
  const status = policy && policyStatuses.find(({ id }) => id === panel.mode)
  const text = panelText(panel)
  const newest = useNewest(panel)
  const setText = (change: (old: string) => string) => onChange((old) => withText(old, change(panelText(old))))
  const { voice, isSaving, afterWords, save } = useDraftDictation({
    onSpoken: (spoken) => setText((old) => mergeDictatedText(old, spoken)),
    onSave: send,
    setAiToast,
    listeningText: `🎙️ ${t('listeningNote')}`,
  })

  async function send() {
    if (panelText(newest.current).trim()) add(newest.current)
  }

  /** What was chosen for another policy becomes its entry first, with all that was said to it, if anything. */
  function choose(mode: PolicyStatusId) {
    const { mode: former, policyId } = panel
    const setMode = () => onChange((old) => withMode(old, mode, form.currentId))
    if (former === 'note' || policyId === form.currentId) return setMode()
    afterWords(() => {
      add(newest.current)
      setMode()
    })
  }

  /** The words join the history at once. An AI's better wording follows when it comes. */
  function add(draft: PanelDraft) {
    const written = panelText(draft).trim()
    if (!written && draft.mode === 'note') return
    const entryId = newId()
    edit(addPanelEntry(draft, author, entryId))
    onChange(() => emptyPanel)
    setAiToast({ type: 'success', message: t('addedClickSave') })
    if (written.length <= longestUnread) return
    if (leadId) void ai.analyzeTextForCalendar(written, leadId, true, true)
    void ai.rewriteVoiceNote(written, form.lead).then((edited) => {
      if (edited !== written) edit(editPanelEntry(entryId, written, edited))
    })
  }

  return (
    <Card title={t('operationalPanel')}>
      {status && (
        <div
          className={classes(
            'mb-2 flex min-h-8 items-center justify-between rounded-md pr-1 pl-3 text-sm font-semibold',
            softTones[status.tone],
          )}
        >
          <span>
            {withColon(t('selectedStatus'))} {translate(status.labelKey)}{' '}
            <span className="font-normal">({policyTitle(policy)})</span>
          </span>
          <IconButton
            size="sm"
            className="text-inherit"
            label={t('plainNote')}
            icon={X}
            onClick={() => onChange(() => emptyPanel)}
          />
        </div>
      )}
      <Textarea
        autoGrow
        rows={3}
        aria-label={t('operationalPanel')}
        placeholder={voice.isListening ? `🎙️ ${t('listeningNow')}` : status ? t('writeStatusNote') : t('writeNote')}
        className={classes(voice.isListening && 'inset-ring-2 inset-ring-danger')}
        readOnly={isSaving}
        value={text}
        onChange={(typed) => setText(() => typed)}
        end={
          <>
            <MicToggle voice={voice} label={translate('sek.PortfolioView.nagrajNotatkeGlosowa')} />
            <IconButton
              data-zostaw-mikrofon
              label={translate('sek.PortfolioView.wyslij')}
              icon={Send}
              variant="primary"
              busy={isSaving}
              disabled={Boolean(status) && !text.trim() && !voice.isListening}
              onClick={save}
            />
          </>
        }
      />
      {voice.interimText && <p className="mt-1 text-sm text-muted italic">{voice.interimText}</p>}
      <div className="mt-3 flex flex-wrap gap-1.5 touch:gap-2">
        {policyStatuses.map(({ id, labelKey, tone }) => (
          <Chip key={id} dot={toneColor(tone)} tone={tone} pressed={status?.id === id} onClick={() => choose(id)}>
            {translate(labelKey)}
          </Chip>
        ))}
        <Chip pressed={!status} onClick={() => onChange((old) => withMode(old, 'note', ''))}>
          {t('plainNote')}
        </Chip>
      </div>
    </Card>
  )
}
