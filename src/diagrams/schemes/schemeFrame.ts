// How the page and the embedded editor talk: each message is the text of a JSON object.
import { drawioFolder } from '@/core/drawio'
import type { OpenedScheme, SchemeWriter } from './schemeWriter'

const drawioLanguageCodes: Record<string, string> = { cz: 'cs' }

export function drawioEmbedUrl(language: string, isDark: boolean): string {
  const query = new URLSearchParams({
    ...{ embed: '1', proto: 'json', spin: '1', configure: '1', stealth: '1', noExitBtn: '1', saveAndExit: '0' },
    ...{ libraries: '1', ui: 'kennedy', dark: isDark ? '1' : '0' },
    lang: drawioLanguageCodes[language] ?? (language || 'pl'),
  })
  return `${drawioFolder}index.html?${query.toString()}`
}

export function sendToEditor(frame: HTMLIFrameElement | null, message: object): void {
  frame?.contentWindow?.postMessage(JSON.stringify(message), location.origin)
}

/** Null for whatever else is sent to the page. */
function messageOfEditor(editor: Window | null, message: MessageEvent): Record<string, unknown> | null {
  const { origin, source, data } = message
  if (origin !== location.origin || !source || source !== editor) return null
  if (typeof data !== 'string' || !data.startsWith('{')) return null
  try {
    return JSON.parse(data) as Record<string, unknown>
  } catch {
    return null
  }
}

/** In a narrower one the title would lie over the editor's menu. */
const titleWidth = 600

export function loadIntoEditor(frame: HTMLIFrameElement | null, { xml, name }: Readonly<OpenedScheme>): void {
  const title = frame && frame.clientWidth < titleWidth ? '' : name
  sendToEditor(frame, { action: 'load', xml, autosave: 1, title })
}

interface EditorEvents {
  onReady(): void
  /** Instead of the editor the frame shows what the browser says of a missing network. */
  onMissing(): void
}

/** Joins the editor in the frame to the scheme that is open. Gives what parts them. */
export function connectEditor(
  frame: HTMLIFrameElement,
  writer: SchemeWriter,
  { onReady, onMissing }: EditorEvents,
): () => void {
  const listening = new AbortController()
  const { signal } = listening
  // A frame that has left the page no longer tells which editor was in it.
  const editor = frame.contentWindow

  function answer(event: MessageEvent) {
    const message = messageOfEditor(editor, event)
    if (message?.event === 'configure') sendToEditor(frame, { action: 'configure', config: { compressXml: true } })
    if (message?.event === 'init') {
      // An editor that starts anew goes on with the newest drawing.
      loadIntoEditor(frame, writer.scheme)
      onReady()
    }
    if ((message?.event === 'autosave' || message?.event === 'save') && typeof message.xml === 'string') {
      writer.take(message.xml, message.event === 'save')
    }
  }

  addEventListener('message', answer, { signal })
  // The browser's own page lets nobody look into it.
  function join() {
    if (!frame.contentDocument) return onMissing()
    reportActivity(frame)
    // The button that was pressed gets the focus only after this.
    frame.contentWindow?.addEventListener('blur', () => setTimeout(() => endTypingForPage(frame)))
  }
  frame.addEventListener('load', join, { signal })
  return () => listening.abort()
}

/**
 * The editor takes over a text only when its own sheet is pressed. Whoever presses anything outside of the frame, such
 * as the way back, would lose the words that he has just typed.
 */
export function endTyping(frame: HTMLIFrameElement): void {
  const field = frame.contentDocument?.querySelector('.mxCellEditor')
  field?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode: 27 }))
}

/** Another window leaves the words as they are. */
function endTypingForPage(frame: HTMLIFrameElement): void {
  const pressed = document.activeElement
  if (!document.hasFocus() || pressed === frame) return
  endTyping(frame)
  if (pressed instanceof HTMLElement) pressed.focus()
}

/** What is done inside the frame reaches no listener of the page, which would lock itself over the drawing hand. */
function reportActivity({ contentWindow }: HTMLIFrameElement): void {
  for (const input of ['pointerdown', 'keydown', 'wheel']) {
    contentWindow?.addEventListener(input, () => document.dispatchEvent(new Event('scroll')), { capture: true })
  }
}
