import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { PermissionsOnboarding } from './PermissionsOnboarding'

test.each([
  ['all consents', [], 'Dalej', '', 'contacts notifications microphone overlay finish'],
  ['no microphone', ['Mikrofon'], 'Dalej', '', 'contacts notifications overlay finish'],
  ['a failing request', [], 'Dalej', 'notifications', 'contacts notifications finish'],
  ['skipping', [], 'Pomiń na razie', '', 'finish'],
])('%s', async (_case, declined, button, failing, expected) => {
  const steps: string[] = []
  const request = (name: string) => async () => {
    steps.push(name)
    if (name === failing) throw new Error('no plugin')
  }
  render(
    <PermissionsOnboarding
      requestContacts={request('contacts')}
      requestNotifications={request('notifications')}
      requestMicrophone={request('microphone')}
      requestCallerOverlay={request('overlay')}
      onFinish={() => steps.push('finish')}
    />,
  )

  for (const name of declined) fireEvent.click(screen.getByRole('switch', { name }))
  fireEvent.click(screen.getByRole('button', { name: button }))

  await waitFor(() => expect(steps.join(' ')).toBe(expected))
})
