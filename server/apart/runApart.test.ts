/*
 * Runs real tasks in worker threads and checks what comes back, that failures and aborted callers
 * give up their turns, and that accounts are served in rows.
 */
import { zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { askedBy, runApart } from './runApart'

const word = (xml: string) => Buffer.from(zipSync({ 'word/document.xml': Buffer.from(xml) }))

test('the text of a document comes back, also of one made to take for ever', async () => {
  const plain = word('<w:p><w:t>Jan &lt;Nowak&gt;</w:t></w:p><w:p>Kraków<w:tab/>2019</w:p>')
  expect(await runApart('wordText', plain, 1000)).toBe('Jan <Nowak>\nKraków\t2019\n')
  // The last argument caps the text: of 1,500,000 characters, 1,000 come back.
  expect(await runApart('wordText', word('<'.repeat(1_500_000)), 1000)).toBe('<'.repeat(1000))
})

test('what cannot be read is told, and takes nobody a place', async () => {
  // Two of a task run at once, so the last four begin only if the earlier failures free their
  // places.
  const broken = Array.from({ length: 6 }, () => runApart('readPdfPages', Buffer.from('%PDF-1.7')))
  expect((await Promise.allSettled(broken)).map(({ status }) => status)).toEqual(Array(6).fill('rejected'))
})

test('words of many lines are set quickly', async () => {
  const pdf = await runApart('writePdf', { Title: '', Author: '' }, [['paragraph', ['w'.repeat(100_000)]]], 'stopka')
  expect(pdf.toString('latin1', 0, 5)).toBe('%PDF-')
})

test('whoever asks for many documents keeps nobody else waiting, and what nobody waits for is dropped', async () => {
  const done: string[] = []
  const callers = Array.from({ length: 60 }, () => new AbortController())
  const read = (account: string, signal?: AbortSignal) =>
    askedBy({ account, signal }, () => runApart('wordText', word('a'), 1)).then(() => done.push(account))
  const many = Promise.allSettled(callers.map(({ signal }) => read('many', signal)))
  const two = Promise.allSettled(['two', 'two'].map((account) => read(account)))
  await Promise.all([read('one'), two])
  // The reads of `many` stand in rows 0 to 59, while `one` and `two` join at the row being taken.
  // Three of at most 11 are theirs, which leaves `many` eight.
  expect(done.length).toBeLessThan(12)
  for (const caller of callers) caller.abort()
  expect((await many).filter(({ status }) => status === 'rejected').length).toBeGreaterThan(45)
  // An account runs one at a time, so this would wait for ever if an aborted read still held its
  // turn.
  await read('many')
})
