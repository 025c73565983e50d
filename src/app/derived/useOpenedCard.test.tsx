import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { useDrafts } from '../state/useDrafts'
import { useOpenedCard } from './useOpenedCard'

interface Shown {
  leadId: string | null
  stickyNote: string
}

function useCard({ leadId, stickyNote }: Shown) {
  const lead = leadId ? withLeadDefaults({ id: leadId, stickyNote }) : undefined
  const drafts = useDrafts('anna', { expandedLeadId: leadId, view: 'list', setTrail() {} })
  return { ...drafts, ...useOpenedCard(leadId, lead, drafts) }
}

test.each([
  ['taken back gives way to', 'stara', 'od kolegi'],
  ['still differing stays beside', 'moja', 'moja'],
])("a sticky-note draft %s a colleague's change", (_case, typed, shown) => {
  const { result, rerender } = renderHook(useCard, { initialProps: { leadId: 'lead', stickyNote: 'stara' } })
  act(() => result.current.setCurrentStickyNote('stara?'))
  act(() => result.current.setCurrentStickyNote(typed))

  rerender({ leadId: 'lead', stickyNote: 'od kolegi' })
  expect(result.current.currentStickyNote).toBe(shown)
})

test('a sticky note that was being typed is there when the phone has ended the page, until it is dropped', () => {
  const closed: Shown = { leadId: null, stickyNote: '' }
  const opened: Shown = { leadId: 'sobol', stickyNote: 'Ma psa' }
  function openPage() {
    const page = renderHook(useCard, { initialProps: closed })
    page.rerender(opened)
    return page
  }
  const first = openPage()
  act(() => first.result.current.setCurrentStickyNote((text) => `${text}\nKod 4411`))

  const next = openPage()
  expect(next.result.current.sticky).toEqual({ text: 'Ma psa\nKod 4411', over: 'Ma psa' })
  act(() => next.result.current.clearNoteDraft())
  expect(next.result.current.currentStickyNote).toBe('Ma psa\nKod 4411')
  act(() => next.result.current.clearCardDrafts())
  expect(openPage().result.current.currentStickyNote).toBe('Ma psa')
})

test('what is typed while a note is being stored stays, on its card and on the next one', () => {
  const { result, rerender } = renderHook(useCard, { initialProps: { leadId: 'lis', stickyNote: '' } })
  const type = (status: string, text: string) =>
    act(() => {
      result.current.setActiveNoteType(status)
      if (status === 'note') result.current.setNewNote(text)
      else result.current.setStatusNote(text)
    })
  /** Gives what is called once it is stored. */
  function save(activeNoteType: string, text: string) {
    type(activeNoteType, text)
    const { clearCardDrafts } = result.current
    return () => act(() => clearCardDrafts({ activeNoteType, text }))
  }
  const shown = () => [result.current.activeNoteType, result.current.newNote, result.current.statusNote]

  const noteIsStored = save('note', 'Ma psa\n')
  type('note', 'Ma psa i kota')
  noteIsStored()
  expect(shown()).toEqual(['note', 'i kota', ''])
  const statusIsStored = save('contact_status', 'Dzwonił')
  type('meeting_status', 'Dzwonił w środę')
  statusIsStored()
  expect(shown()).toEqual(['meeting_status', '', 'w środę'])

  const lastIsStored = save('meeting_status', 'w środę')
  rerender({ leadId: 'kos', stickyNote: '' })
  type('note', 'O Kosie')
  lastIsStored()
  expect(shown()).toEqual(['note', 'O Kosie', ''])
  rerender({ leadId: 'lis', stickyNote: '' })
  expect(shown()).toEqual(['note', '', ''])
})

test('what was said on a card and comes once another one is open waits on its own', () => {
  const { result, rerender } = renderHook(useCard, { initialProps: { leadId: 'sowa', stickyNote: 'Po 16' } })
  const said = result.current
  rerender({ leadId: 'kos', stickyNote: '' })
  act(() => result.current.setNewNote('O Kosie'))
  act(() => {
    said.setNewNote((text) => `${text}Ma psa`)
    said.setIsVoiceInput(true)
    said.setCurrentStickyNote((text) => `${text}, kod 4411`)
  })
  expect(result.current).toMatchObject({ newNote: 'O Kosie', isVoiceInput: false, currentStickyNote: '' })

  rerender({ leadId: 'sowa', stickyNote: 'Po 16' })
  const kept = { newNote: 'Ma psa', isVoiceInput: true, currentStickyNote: 'Po 16, kod 4411' }
  expect(result.current).toMatchObject(kept)
  // The note that was on its way takes nothing of it along.
  rerender({ leadId: 'kos', stickyNote: '' })
  act(() => said.clearCardDrafts({ activeNoteType: 'note', text: 'Ma psa' }))
  rerender({ leadId: 'sowa', stickyNote: 'Po 16' })
  expect(result.current).toMatchObject({ newNote: '', currentStickyNote: 'Po 16, kod 4411' })
})
