import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { addCatalogue } from '@/core/texts/text'
import * as languages from '@/platform/language'
import { QuickEmailModal } from './QuickEmailModal'

test("the subject is offered in the adviser's language, and the window stays in hers", async () => {
  const load = vi.spyOn(languages, 'loadTranslation').mockImplementation(async (language) => {
    addCatalogue(language, { './sek/QuickEmailModal.json': { wSprawie: 'Ve věci: {{temat}}' } })
    return true
  })
  const boss = { bossUid: 'jan', bossEmail: 'jan@kelvo.example', bossName: 'Jan' }
  const item = { leadId: 'lis', leadName: 'Lis', leadEmail: 'lis@poczta.pl', topic: 'OC' }
  render(<QuickEmailModal {...{ item, boss }} language="cz" actorEmail="ewa@kelvo.example" onClose={() => {}} />)
  expect(await screen.findByRole('textbox', { name: 'Temat' })).toHaveProperty('value', 'Ve věci: OC')
  load.mockRestore()
})
