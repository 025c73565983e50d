import 'fake-indexeddb/auto'
import { expect, onTestFinished, test, vi } from 'vitest'
import { keepRecording, keptRecordings } from '@/platform/keptRecordings'
import { keepUnread, noteRead, takeLeftUnread } from './unreadNotes'
import { emptyNoteDraft, forgetKeptNotes, keepDraft, keptDraft, noteSubject } from './keptNotes'

test('signing out leaves what waits on the device for somebody else', async () => {
  const audio = { base64: 'UklGRg==', mime: 'audio/wav' }
  for (const uid of ['anna', 'bogna']) {
    keepDraft(noteSubject(uid, 'sobol'), { ...emptyNoteDraft, newNote: uid })
    await keepRecording(noteSubject(uid, 'sobol', 'call'), audio)
  }
  await forgetKeptNotes('bogna')
  expect((await keptRecordings()).map(({ subject }) => subject)).toEqual(['anna sobol call'])
  expect(['anna', 'bogna'].map((uid) => keptDraft(noteSubject(uid, 'sobol')).newNote)).toEqual(['anna', ''])
})

test('the next page has the notes that nobody has read to the end', async () => {
  const note = { leadId: 'sobol', text: 'Spotkanie jutro', redact: false }
  const [read, unread, foreign] = ['anna', 'anna', 'bogna'].map((uid) => keepUnread(uid, note))
  noteRead('anna', read)
  expect(await takeLeftUnread('anna')).toEqual([unread])
  await forgetKeptNotes('anna')
  expect([await takeLeftUnread('anna'), await takeLeftUnread('bogna')]).toEqual([[], [foreign]])
})

test('of the notes that are left unread the oldest comes first, since a later one may correct it', async () => {
  onTestFinished(() => void vi.useRealTimers())
  vi.useFakeTimers({ toFake: ['Date'] })
  for (const time of ['10:01', '10:00', '10:02']) {
    vi.setSystemTime(`2026-12-29T${time}`)
    keepUnread('celina', { leadId: 'sobol', text: time, redact: false })
  }
  expect((await takeLeftUnread('celina')).map(({ text }) => text)).toEqual(['10:00', '10:01', '10:02'])
})
