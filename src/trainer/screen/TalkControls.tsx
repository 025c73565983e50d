/*
 * Holds the button that starts and stops a talk, and the actions on what is on the screen: save,
 * export and clear. Saving takes two steps, as the icon only opens a form with a suggested name
 * and the form then stores the session. What is allowed follows from the activity and from whether
 * there is any content; the talk itself belongs to the parent, and only the typed name is kept
 * here.
 */
import { Download, Eraser, Mic, MonitorSpeaker, Save, Square, X } from 'lucide-react'
import { useState } from 'react'
import type { SesjaTrenera } from '@/core/records/trainer'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { type DeskState, defaultSessionName, hasContent, sessionOf } from '../desk/deskState'
import { exportSessionText } from '../sessions/exportSessionText'

interface Props {
  state: DeskState
  onToggle: () => void
  onClear: () => void
  /** Missing where nothing can be kept. Answers whether it was stored. */
  onSave?: (session: SesjaTrenera) => Promise<boolean>
}

/** The main button, and what can be done with the talk on the screen. */
export function TalkControls({ state, onToggle, onClear, onSave }: Props) {
  const { t } = useText('trenerAI')
  // Null means that the form is closed, while an empty text is an open form whose field has been
  // emptied. That is why it is compared with null and not tested for truth.
  const [typedName, setTypedName] = useState<string | null>(null)
  const [isSaving, run] = useBusy()
  // Wider than the name says: "starting" and "finishing" count too, so saving stays locked until
  // the talk is completely over. Export needs only some content and works during a talk.
  const isListening = state.activity !== 'idle'
  const isFilled = hasContent(state)

  /** Enter may be pressed twice. */
  function save() {
    return run(async () => {
      // The form closes only when the session was really stored. If the answer is false, it stays
      // open with the typed name, and the agent can try again.
      if (onSave && (await onSave(sessionOf(state, typedName ?? '')))) setTypedName(null)
    })
  }

  function clear() {
    // Closes the form as well, so that a name meant for the cleared talk is not left for the next
    // one.
    setTypedName(null)
    onClear()
  }

  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <MainButton state={state} onToggle={onToggle} />
        <span className="ml-auto flex gap-1">
          {onSave && (
            <IconButton
              variant="secondary"
              icon={Save}
              label={t('saveButtonTitle')}
              disabled={!isFilled || isListening}
              onClick={() => setTypedName(defaultSessionName(state.company))}
            />
          )}
          <IconButton
            variant="secondary"
            icon={Download}
            label={t('exportButtonTitle')}
            disabled={!isFilled}
            onClick={() => exportSessionText(sessionOf(state, typedName ?? ''))}
          />
          <IconButton variant="secondary" icon={Eraser} label={t('clearButtonTitle')} onClick={clear} />
        </span>
      </div>
      {typedName !== null && (
        <div className="flex flex-wrap items-center gap-2">
          <TextInput
            autoFocus
            size="md"
            className="min-w-0 flex-1 basis-56"
            aria-label={t('sessionNamePlaceholder')}
            placeholder={t('sessionNamePlaceholder')}
            value={typedName}
            onChange={setTypedName}
            onEnter={() => void save()}
            onKeyDown={({ key }) => key === 'Escape' && setTypedName(null)}
          />
          <Button variant="primary" busy={isSaving} onClick={save}>
            {t('confirmSave')}
          </Button>
          <IconButton icon={X} label={t('closeForm')} onClick={() => setTypedName(null)} />
        </div>
      )}
    </>
  )
}

/**
 * One button for all three modes. While listening it turns red and stops the talk; while starting
 * or finishing it shows that it is busy.
 */
function MainButton({ state: { mode, activity }, onToggle }: Pick<Props, 'state' | 'onToggle'>) {
  // No namespace is given because the labels come from two of them, so the keys are written in
  // full.
  const { t } = useText()
  // Narrower than the value of the same name in `TalkControls`: only a talk that is really running
  // can be stopped, so "starting" keeps the start label.
  const isListening = activity === 'listening'
  // Every mode has its pair of texts here and `mode` picks one. "finishing" has a single text for
  // all modes, which goes before these.
  const labels = {
    record: isListening ? t('trenerAI.stopRecording') : t('trenerAI.startRecording'),
    live: isListening ? t('trenerAI.stopListening') : t('trenerAI.startListening'),
    meeting: isListening ? t('sek.TrenerAI.zakonczSpotkanie') : t('sek.TrenerAI.sluchajSpotkania'),
  }
  return (
    <span className="relative inline-flex">
      {isListening && <span className="absolute -inset-1 rounded-lg bg-danger/40 motion-safe:animate-pulse" />}
      <Button
        variant={isListening ? 'danger' : 'primary'}
        size="lg"
        icon={isListening ? Square : mode === 'meeting' ? MonitorSpeaker : Mic}
        busy={activity === 'starting' || activity === 'finishing'}
        className="relative"
        data-mikrofon
        onClick={() => void onToggle()}
      >
        {activity === 'finishing' ? t('sek.TrenerAI.koncze') : labels[mode]}
      </Button>
    </span>
  )
}
