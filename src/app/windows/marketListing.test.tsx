import { render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test } from 'vitest'
import type { Root } from '../root'
import MarketListing from './marketListing'

test('the note on one client stands there again for him, and not for the next', async () => {
  let offer = (_id: string) => {}
  function Page() {
    const [leadToMarket, setLeadToMarket] = useState<object | null>({ id: 'sobol' })
    const [listingTerms, setListingTerms] = useState(null)
    offer = (id) => setLeadToMarket({ id })
    return <MarketListing root={{ leadToMarket, setLeadToMarket, listingTerms, setListingTerms } as unknown as Root} />
  }
  render(<Page />)
  const note = () => screen.getByRole<HTMLTextAreaElement>('textbox')
  const closeAndOffer = async (id: string) => {
    await user.click(screen.getByRole('button', { name: 'Anuluj' }))
    offer(id)
    await screen.findByRole('dialog')
  }
  await user.type(note(), 'Woli rano')
  await closeAndOffer('sobol')
  expect(note().value).toBe('Woli rano')
  await closeAndOffer('lis')
  expect(note().value).toBe('')
})
