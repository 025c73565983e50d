import { expect, test } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { mergeMessages } from './mergeMessages'

function message(id: string, seconds: number | null, fields = {}) {
  const timestamp = seconds === null ? null : new ServerTime(seconds * 1000)
  return {
    id,
    text: id,
    senderEmail: 'a@b.pl',
    senderName: '',
    recipientEmail: 'c@d.pl',
    read: false,
    timestamp,
    ...fields,
  }
}

test('a message that two queries give shows once, and unsent ones stand last in their order', () => {
  const toMe = [message('second', 2), message('first', 1), message('lost', 3, { recipientEmail: '' })]
  const fromMe = [message('w2', null), message('w1', null), message('second', 2)]
  expect(mergeMessages([toMe, fromMe]).map(({ id }) => id)).toEqual(['first', 'second', 'w1', 'w2'])
})
