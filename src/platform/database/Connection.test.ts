import { expect, test, vi } from 'vitest'
import type { FromClient } from '@/core/database/wire'
import { Connection, type ConnectionEvents } from './Connection'

/** A line on which each answer takes so long. Undefined: none comes. */
let answerMs: number | undefined

class SlowSocket {
  readonly OPEN = 1
  readyState = 0
  bufferedAmount = 0
  onopen = () => {}
  onmessage = (_event: { data: string }) => {}
  constructor() {
    setTimeout(() => {
      this.readyState = this.OPEN
      this.onopen()
    }, answerMs)
  }
  send(text: string) {
    const { t } = JSON.parse(text) as FromClient
    if (answerMs === undefined) return
    setTimeout(() => this.onmessage({ data: JSON.stringify({ t: t === 'hello' ? 'welcome' : 'pong' }) }), answerMs)
  }
  close() {
    this.onmessage = () => {}
  }
}

test('a line whose answers take three seconds is a connection, once that is known; one that gives none is not', async () => {
  vi.useFakeTimers()
  const states: string[] = []
  const onStateChange = () => states.push(connection.state)
  const events: Partial<ConnectionEvents> = { onStateChange, onOpened() {}, onClosed() {} }
  const options = { address: 'http://kelvo', storageName: '', WebSocket: SlowSocket }
  answerMs = 20
  const connection = new Connection(options, 'token', events as ConnectionEvents)
  await vi.advanceTimersByTimeAsync(10_000)
  answerMs = 3000
  await vi.advanceTimersByTimeAsync(120_000)
  expect(states).toEqual(['online', 'offline', 'online'])

  answerMs = undefined
  await vi.advanceTimersByTimeAsync(10_000)
  expect(states.at(-1)).toBe('offline')
  connection.close()
})
