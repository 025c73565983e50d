import { expect, test, vi } from 'vitest'
import { hostContacts, listenToHost, parseHostMessage } from './hostChannel'

const token = { type: 'TOKEN_SUCCESS', pushToken: 'abc' }

test.each([
  ['', JSON.stringify(token), token],
  [location.origin, token, token],
  ['https://obca.example', token, null],
  ['null', token, null],
  ['', '{"type":"TOKEN_SUCCESS"}', null],
  ['', 'nie JSON', null],
  [
    '',
    { type: 'NOTIFICATION_CLICKED', data: { type: 'NEW_LEAD' } },
    { type: 'PUSH_CLICKED', payload: { type: 'NEW_LEAD' } },
  ],
])('from %j the message %j', (origin, data, message) => {
  expect(parseHostMessage({ origin, data })).toEqual(message)
})

test('a message to the window or the document is heard once, until the listener stops', () => {
  const heard = vi.fn()
  const send = (target: EventTarget) =>
    target.dispatchEvent(new MessageEvent('message', { data: token, bubbles: true }))
  const stop = listenToHost(heard)
  send(window)
  send(document)
  stop()
  send(window)
  expect(heard).toHaveBeenCalledTimes(2)
})

test('the host gets living clients with a whole number', () => {
  const contacts = hostContacts([
    { name: 'Jan', phone: '600 700 8', email: '', deleted: false },
    { name: 'Ewa', phone: '6007008', email: '', deleted: false },
    { name: 'Ola', phone: '600700800', email: '', deleted: true },
  ])
  expect(contacts).toEqual([{ name: '(crm) Jan', phone: '600 700 8', email: '' }])
})
