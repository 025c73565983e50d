// The steps from a signed-in desktop to a client's card.
import type { Page } from 'playwright-core'
import type { LeadFields } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import type { TestPerson } from '@server/testing/startTestServer'

/** What every new client of this agent has. */
export function clientOf(agent: Pick<TestPerson, 'uid' | 'email'>): LeadFields {
  return { status: 'Nowy', createdAt: nowIso(), agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
}

/** With `ofOffice` a manager first switches to the view of his whole office. */
export async function showList(page: Page, { ofOffice = false } = {}): Promise<Page> {
  if (ofOffice) await page.getByRole('group', { name: 'Zarządzanie Dostępem' }).getByRole('button').last().click()
  await page.locator('#list').click()
  return page
}

/** Waits until the whole record has come. */
export async function showCard(page: Page, name: string): Promise<Page> {
  await page.getByRole('strong').filter({ hasText: name }).click()
  await page.locator('article[aria-busy=false]').waitFor()
  return page
}
