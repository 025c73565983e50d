import { act, fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import type { LoadedLead } from '@/core/records/lead'
import { hasUnsavedDraft } from '@/ui/unsavedDraft'
import { StickyNote } from './StickyNote'

vi.mock('@/platform/dictation')

test('while a sticky note is being stored, leaving asks only about what was typed since', async () => {
  const saveStickyNote = vi.fn(() => new Promise(() => {}))
  function Card() {
    const [currentStickyNote, setCurrentStickyNote] = useState('')
    const draft = { currentStickyNote, setCurrentStickyNote, setIsVoiceInput: () => {} }
    const lead = { id: 'anna' } as LoadedLead
    return <StickyNote mayWrite lead={lead} draft={draft} actions={{ saveStickyNote, setAiToast: () => {} }} />
  }
  render(<Card />)
  const type = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } })
  type('Ma psa')
  expect(hasUnsavedDraft()).toBe(true)
  await act(async () => fireEvent.click(screen.getByRole('button', { name: /zmianę notatki/i })))
  expect([saveStickyNote.mock.calls.length, hasUnsavedDraft()]).toEqual([1, false])
  type('Ma psa i kota')
  expect(hasUnsavedDraft()).toBe(true)
})
