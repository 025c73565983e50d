import { expect, test } from 'vitest'
import { homeView } from '@/core/views'
import { forgetForms, keepForm } from '@/platform/keptForms'
import { forgetStartedCall, noteStartedCall } from '@/leads/contact/startedCall'
import { emptyNoteDraft, keepDraft, noteSubject } from '@/leads/keptNotes'
import type { Root } from '../root'
import { isScreenFree } from './freeScreen'

const call = noteSubject('anna', 'sobol', 'call')

test.each<[string, () => void, () => void]>([
  [
    'a call note',
    () => keepDraft(call, { ...emptyNoteDraft, newNote: 'Czeka' }),
    () => keepDraft(call, emptyNoteDraft),
  ],
  ['a call', () => noteStartedCall('anna', { leadId: 'sobol', meetingId: null }), forgetStartedCall],
  ['a sale', () => keepForm('anna', 'sale:sobol', { form: {} }), () => keepForm('anna', 'sale:sobol', null)],
])('nothing opens by itself while %s of an earlier page is about to', (_, begin, end) => {
  const texts = { newNote: '', statusNote: '', saleAmount: '', notInterestedReason: '', activeNoteType: 'note' }
  const root = { ...texts, view: homeView, lock: { status: 'active' }, user: { uid: 'anna' } } as unknown as Root
  begin()
  expect(isScreenFree(root)).toBe(false)
  end()
  // It waits in its conversation, for days perhaps.
  keepForm('anna', 'message:olek@x.pl', { text: 'Olku' })
  expect(isScreenFree(root)).toBe(true)
  forgetForms('anna')
})
