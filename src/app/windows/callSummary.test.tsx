import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { emptyNoteDraft, keepDraft, noteSubject } from '@/leads/keptNotes'
import { whileSent } from '@/leads/sentNotes'
import type { Root } from '../root'
import CallSummary from './callSummary'

test.each([
  ['stands open', 'sobol'],
  ['has been left', null],
])('the summary of a call begins with what is not being stored already, when the card %s', (_, expandedLeadId) => {
  const draft = { ...emptyNoteDraft, newNote: 'Chce dom i auto' }
  keepDraft(noteSubject('anna', 'sobol'), draft)
  void whileSent('sobol', { activeNoteType: 'note', text: 'Chce dom', isStored: new Promise(() => {}) })
  const call = { callLeadInProgress: { id: 'sobol' }, callPromptMode: 'call' }
  const card = expandedLeadId ? draft : emptyNoteDraft
  render(<CallSummary root={{ user: { uid: 'anna' }, ...call, ...card, expandedLeadId } as unknown as Root} />)
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('i auto')
})
