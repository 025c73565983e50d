import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import type { SessionUser } from '@/core/records/user'
import { hasUnsavedDraft } from '@/ui/unsavedDraft'
import { queueCampaign } from './queueCampaign'
import { SendingPanel } from './SendingPanel'
import { defaultTemplate } from './studioTemplate'

vi.mock('./queueCampaign')

test('whoever leaves while a campaign is being queued is asked first', async () => {
  let finish = (_outcome: Awaited<ReturnType<typeof queueCampaign>>) => {}
  vi.mocked(queueCampaign).mockReturnValue(new Promise((resolve) => (finish = resolve)))
  function Studio() {
    const [list, setList] = useState('ala@poczta.pl')
    return (
      <SendingPanel
        {...{ list, setList, leads: [], scenario: 'MARKETING', accentColor: 'blue', senderName: 'Jan' }}
        user={{ uid: 'jan', email: 'jan@biuro.pl' } as SessionUser}
        template={{ ...defaultTemplate('MARKETING', 'jan@biuro.pl'), subject: 'Nowa oferta' }}
        dailyLimit={100}
        counts={{ sentToday: 0, waiting: 0 }}
        onSent={() => {}}
        requestConfirm={(_message, yes) => void yes()}
        say={() => {}}
      />
    )
  }
  render(<Studio />)
  fireEvent.click(screen.getByRole('checkbox'))
  fireEvent.click(screen.getByRole('button', { name: /WYŚLIJ/i }))
  await waitFor(() => expect(queueCampaign).toHaveBeenCalled())
  expect(screen.getByRole('textbox', { name: /list/i })).toHaveProperty('value', '')
  expect(hasUnsavedDraft()).toBe(true)
  finish({ sent: 1, skipped: 0, rest: [], error: undefined })
  await waitFor(() => expect(hasUnsavedDraft()).toBe(false))
})
