import { expect, test, vi } from 'vitest'
import type { FromClient } from '@/core/database/wire'
import { Connection, type ConnectionEvents } from './Connection'

/** A line on which each answer takes so long. Undefined: nothing comes. */
let answerMs: number | undefined
const othersChangeEveryMs = 6100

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
    setInterval(() => answerMs && this.onmessage({ data: JSON.stringify({ t: 'position' }) }), othersChangeEveryMs)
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
  const events: Partial<ConnectionEvents> = { onStateChange, onOpened() {}, onClosed() {}, onListMessage() {} }
  const options = { address: 'http://kelvo', storageName: '', WebSocket: SlowSocket }
  answerMs = 20
  const connection = new Connection(options, 'token', events as ConnectionEvents)
  await vi.advanceTimersByTimeAsync(10_000)
  answerMs = 3000
  await vi.advanceTimersByTimeAsync(20_000)
  expect(states.splice(0).at(-1)).toBe('online')
  await vi.advanceTimersByTimeAsync(120_000)
  expect(states).toEqual([])

  answerMs = undefined
  await vi.advanceTimersByTimeAsync(10_000)
  expect(states).toEqual(['offline'])
  connection.close()
})
