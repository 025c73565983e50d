import { render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ErrorBoundary } from './ErrorBoundary'

function Report({ broken }: { broken: boolean }) {
  if (broken) throw new Error('no figures')
  return 'Raport'
}

test('a part that fails to draw shows why, and comes back on request', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => log.mockRestore())
  const page = (broken: boolean) => (
    <ErrorBoundary logAs="[Report]">
      <Report broken={broken} />
    </ErrorBoundary>
  )
  const { rerender } = render(page(true))
  expect(screen.getByRole('alert').textContent).toContain('no figures')

  rerender(page(false))
  await user.click(screen.getByRole('button', { name: 'Spróbuj ponownie' }))
  expect(document.body.textContent).toBe('Raport')
})
