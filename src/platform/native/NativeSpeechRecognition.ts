/*
 * Wraps the phone's speech plugin so that it can be driven like the browser's recogniser. A start
 * asks for permission, attaches two plugin listeners and begins to listen; what is heard is held
 * until the plugin says it has stopped or stop is called. The held text then goes out as a final
 * result, and listening either begins again, when continuous, or ends with onend. Flags shared by
 * these steps settle what happens when start and stop overlap.
 */
import type { Recogniser, RecognitionEvent } from '../recogniserTypes'
import { askPlugin, type PluginListener, shellPlugin } from './shell'

interface SpeechPlugin {
  checkPermissions(): Promise<{ speechRecognition: string }>
  requestPermissions(): Promise<{ speechRecognition: string }>
  start(options: { language: string; partialResults: boolean; popup: boolean }): Promise<void>
  stop(): Promise<void>
  addListener(event: 'partialResults', listener: (heard: { matches?: string[] }) => void): Promise<PluginListener>
  addListener(event: 'listeningState', listener: (state: { status: string }) => void): Promise<PluginListener>
}

export const speechPlugin = () => shellPlugin<SpeechPlugin>('SpeechRecognition')

/**
 * The browser's shape: a result is a list of alternatives that carries isFinal itself. There is
 * one result with one alternative, so resultIndex stays 0.
 */
function buildEvent(transcript: string, isFinal: boolean): RecognitionEvent {
  return { resultIndex: 0, results: [Object.assign([{ transcript }], { isFinal })] }
}

async function hasPermission(plugin: SpeechPlugin): Promise<boolean> {
  if ((await plugin.checkPermissions()).speechRecognition === 'granted') return true
  return (await plugin.requestPermissions()).speechRecognition === 'granted'
}

/**
 * The phone's speech plugin with the members of the browser's recogniser.
 * The plugin reports only unfinished text: the last of it becomes the final result whenever listening stops.
 */
export class NativeSpeechRecognition implements Recogniser {
  lang = 'pl-PL'
  continuous = false
  interimResults = false
  onresult: Recogniser['onresult'] = null
  onend: Recogniser['onend'] = null
  onerror: Recogniser['onerror'] = null
  _active = false

  private isAskingPermission = false
  private isStopping = false
  private lastInterim = ''
  private lastDelivered = ''
  private listeners: PluginListener[] = []

  async start(): Promise<void> {
    if (this._active) return
    // Cleared before the next check, so that a second start while the permission question is open
    // takes back a stop made meanwhile; the first start then carries on.
    this.isStopping = false
    if (this.isAskingPermission) return

    this.isAskingPermission = true
    const isAllowed = await askPlugin(speechPlugin(), hasPermission)
    this.isAskingPermission = false
    if (!isAllowed) this.onerror?.({ error: 'not-allowed' })
    if (!isAllowed || this.isStopping) return this.onend?.()

    this._active = true
    this.lastInterim = ''
    await this.listen()
  }

  async stop(): Promise<void> {
    // Set even when nothing is active yet: a start that still waits for permission reads it and
    // ends with onend instead of listening.
    this.isStopping = true
    if (!this._active) return
    await askPlugin(speechPlugin(), (plugin) => plugin.stop())
    this.finalize()
  }

  abort(): void {
    void this.stop()
  }

  private get shouldListen(): boolean {
    return this._active && !this.isStopping
  }

  private async listen(): Promise<void> {
    const hasStarted = await askPlugin(speechPlugin(), async (plugin) => {
      this.listeners.push(await plugin.addListener('partialResults', ({ matches }) => this.hear(matches?.[0] ?? '')))
      this.listeners.push(await plugin.addListener('listeningState', ({ status }) => this.follow(status)))
      // A stop may have come while the listeners were being added. Starting now would turn the
      // microphone on after onend.
      if (!this.shouldListen) return false
      await plugin.start({ language: this.lang || 'pl-PL', partialResults: true, popup: false })
      return true
    })
    // After such a stop finalize runs a second time, to remove the listeners that were added too
    // late for the first.
    if (!hasStarted) this.finalize()
  }

  private hear(text: string): void {
    // After a restart the plugin repeats the utterance that has just ended.
    if (!text || text.trim() === this.lastDelivered) return
    this.lastInterim = text
    if (this.interimResults) this.onresult?.(buildEvent(text, false))
  }

  private follow(status: string): void {
    if (status !== 'stopped') return
    if (!this.continuous || !this.shouldListen) return this.finalize()
    this.endUtterance()
    // Asked again because endUtterance calls onresult, and its handler may have called stop.
    if (this.shouldListen) void this.listen()
  }

  private endUtterance(): void {
    for (const listener of this.listeners.splice(0)) void askPlugin(listener, () => listener.remove())
    const text = this.lastInterim.trim()
    this.lastInterim = ''
    if (!text) return
    this.lastDelivered = text
    this.onresult?.(buildEvent(text, true))
  }

  /**
   * Reached from stop, from the plugin's own 'stopped' and from a failed start, sometimes twice
   * for one session. Only the call that finds it active fires onend, after the final result.
   */
  private finalize(): void {
    const wasActive = this._active
    this._active = false
    this.endUtterance()
    if (wasActive) this.onend?.()
  }
}
