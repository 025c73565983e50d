/*
 * Edits one scheme in an iframe and keeps it stored. Drawings travel from the frame through
 * `connectEditor` to a `SchemeWriter`, which writes them and reports back through callbacks that
 * set the status, the id and the name. The other way, the live record goes to `writer.hear`, and a
 * newer drawing comes back as `news` to be loaded into the frame. Leaving takes care in several
 * steps, because words still being typed arrive from the frame a little late.
 */
import { ArrowLeft, Check, TriangleAlert } from 'lucide-react'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { drawioSavesPath } from '@/core/database/paths'
import type { DrawioSave } from '@/core/records/diagrams'
import { translate } from '@/core/texts/text'
import { pause } from '@/platform/pause'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Spinner } from '@/ui/Spinner'
import { TextInput } from '@/ui/TextInput'
import { useLeaveQuestion, useUnsavedDraft } from '@/ui/unsavedDraft'
import { useDocument } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { connectEditor, drawioEmbedUrl, endTyping, loadIntoEditor, sendToEditor } from './schemeFrame'
import { type OpenedScheme, type SaveStatus, schemesOf, SchemeWriter } from './schemeWriter'

interface Props {
  uid: string
  scheme: OpenedScheme
  requestConfirm: RequestConfirm
  onClose: () => void
}

/**
 * How long the editor may take to report that it is ready before it counts as missing.
 */
const patienceMs = 30_000
const lastWordsMs = 100
/** Nobody waits for it: a slow device has time to hand over what was typed in an editor that is gone. */
const lateWordsMs = 1000

/** One scheme in the embedded editor. */
export function SchemeEditor({ uid, scheme, requestConfirm, onClose }: Props) {
  const { t, language } = useText('diagramy')
  const { t: own } = useText('sek.DrawioSchemesPanel')
  const [name, setName] = useState(scheme.name)
  // An opened scheme is stored already; a new one has no state to report until its first change.
  const [status, setStatus] = useState<SaveStatus>(scheme.id ? 'saved' : 'idle')
  const [schemeId, setSchemeId] = useState(scheme.id)
  const [news, setNews] = useState<Readonly<OpenedScheme> | null>(null)
  const frame = useRef<HTMLIFrameElement>(null)
  // Made once for as long as the component is mounted, through the initializer of `useState`. It
  // holds the changes not yet written, so a new one on each render would lose them. Later changes
  // of `uid` or `scheme` do not reach it.
  const [writer] = useState(
    () =>
      new SchemeWriter(schemesOf(uid), scheme, {
        onStatus: setStatus,
        // The id is taken after each store, as a new scheme gets one with its first write and a
        // second version goes on under another. In that second case the name has changed too, and
        // the person is told.
        onStored(stored, isSecond) {
          setSchemeId(stored.id)
          if (!isSecond) return
          setName(stored.name)
          setAiToast({
            type: 'warning',
            message: translate('diagramy.drugaWersja', { name: stored.name }),
            stays: true,
          })
        },
        onNews(stored) {
          setName(stored.name)
          setNews(stored)
        },
      }),
  )
  // Nothing is watched while the id is null; after the first write, or a move to a second record,
  // the subscription follows the new id.
  const { record: stored } = useDocument<DrawioSave>(schemeId ? drawioSavesPath(uid, schemeId) : null)
  useEffect(() => {
    // Each state of the record is passed on, this device's own writes included. The writer decides
    // what is news.
    if (stored) void writer.hear(stored)
  }, [writer, stored])
  useEffect(() => {
    if (news) loadIntoEditor(frame.current, news)
  }, [news])
  // Another theme or language must not load the editor anew under the hand that draws.
  const [address] = useState(() => drawioEmbedUrl(language, document.documentElement.classList.contains('dark')))
  // Serves as the key of the iframe and as a dependency of the effects below: raising it puts in a
  // new frame and joins the same writer to it, so the drawing so far is not lost.
  const [round, setRound] = useState(0)
  const [state, setState] = useState<'loading' | 'missing' | 'ready'>('loading')

  useEffect(() => {
    const disconnect = connectEditor(frame.current!, writer, {
      onReady: () => setState('ready'),
      onMissing: () => setState('missing'),
    })
    // Changes the state only while it is still loading, so an editor that got ready in time is
    // left alone.
    const timer = setTimeout(() => setState((now) => (now === 'loading' ? 'missing' : now)), patienceMs)
    return () => {
      clearTimeout(timer)
      // What is already known is written at once. The listener stays for another second to receive
      // the last words from the frame, and the second `finish` writes those; disconnecting right
      // away would drop them.
      void writer.finish()
      void pause(lateWordsMs).then(() => {
        disconnect()
        void writer.finish()
      })
    }
  }, [writer, round])
  // A tap on the menu takes the editor away before its text has lost the focus.
  useLayoutEffect(() => {
    // Kept in a variable, since the ref may be empty or point to the next frame by the time of the
    // cleanup.
    const editor = frame.current!
    return () => endTyping(editor)
  }, [round])
  useEffect(() => {
    // Tells the embedded editor that its drawing is no longer modified.
    if (status === 'saved') sendToEditor(frame.current, { action: 'status', modified: false })
  }, [status])
  // A write under way and a failed one are guarded separately: the first by a question on leaving,
  // the second as a draft that is not saved.
  useLeaveQuestion(status === 'saving')
  useUnsavedDraft(status === 'error' || status === 'tooLarge')

  function rename(text: string) {
    setName(text)
    writer.rename(text)
  }

  function loadAgain() {
    // Set back to loading first, so that the new round's timer can find the frame missing again.
    setState('loading')
    setRound(round + 1)
  }

  async function goBack() {
    // The words that were being typed are only now on their way from the frame.
    await pause(lastWordsMs)
    const isStored = await writer.finish()
    // The question comes up only if the writer could not store everything; declining it keeps the
    // editor open.
    if (isStored || (await isConfirmed(requestConfirm, own('wyjscBezZapisu'), 'danger'))) onClose()
  }

  return (
    <div className="flex h-full flex-col">
      <header className="flex min-h-14 flex-none flex-wrap items-center gap-2 border-b px-3 py-2">
        <Button variant="ghost" icon={ArrowLeft} onClick={goBack}>
          {t('back')}
        </Button>
        <TextInput
          size="md"
          className="max-w-80 flex-1"
          value={name}
          onChange={rename}
          placeholder={t('untitled')}
          aria-label={t('untitled')}
        />
        <SchemeStatus status={status} />
      </header>
      <div className="relative min-h-0 flex-1">
        <iframe key={round} ref={frame} title={t('tabSchemes')} src={address} className="size-full border-0" />
        {state !== 'ready' && (
          <div className="absolute inset-0 grid place-items-center bg-surface">
            {state === 'missing' ? <LoadFailed title={own('edytorNieOdpowiada')} onRetry={loadAgain} /> : <Loading />}
          </div>
        )}
      </div>
    </div>
  )
}

/**
 * The paragraph stays in the page even when idle, with no text, so that screen readers notice when
 * a status appears in it.
 */
function SchemeStatus({ status }: { status: SaveStatus }) {
  const { t } = useText('diagramy')
  const texts = {
    idle: null,
    saving: t('saving'),
    saved: t('saved'),
    error: t('saveError'),
    tooLarge: t('tooLarge'),
  }
  const hasFailed = status === 'error' || status === 'tooLarge'
  return (
    <p role="status" className={`flex items-center gap-1.5 text-sm ${hasFailed ? 'text-danger-text' : 'text-muted'}`}>
      {status === 'saving' && <Spinner size={14} />}
      {status === 'saved' && <Check size={14} />}
      {hasFailed && <TriangleAlert size={14} />}
      {texts[status]}
    </p>
  )
}
