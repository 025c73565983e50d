import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useLeaveQuestion } from './unsavedDraft'

function Form({ isUnsaved }: { isUnsaved: boolean }) {
  useLeaveQuestion(isUnsaved)
  return (
    <>
      <a href="tel:+48601000000">
        <b>call</b>
      </a>
      <a href="/elsewhere">leave</a>
    </>
  )
}

function asksAfterPressing(text?: string): boolean {
  const link = text && screen.getByText(text)
  if (link) fireEvent.click(link)
  const event = new Event('beforeunload', { cancelable: true })
  dispatchEvent(event)
  return event.defaultPrevented
}

test('the browser asks before unsaved text is lost, and not before a call, which leaves the page as it is', () => {
  const { rerender } = render(<Form isUnsaved />)
  expect(asksAfterPressing()).toBe(true)
  expect(asksAfterPressing('leave')).toBe(true)
  expect(asksAfterPressing('call')).toBe(false)
  rerender(<Form isUnsaved={false} />)
  expect(asksAfterPressing()).toBe(false)
})
