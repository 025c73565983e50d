import { isOwnLead, leadVisibility } from '@/core/leads/leadAccess'
import { isSampleLead } from '@/core/leads/leadVocabulary'
import { leadIndexCollection, leadPath } from '@/core/database/paths'
import { phoneDigits, phoneKeys } from '@/core/contact/phoneNumbers'
import type { Lead, LeadIndexRecord } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { db, readList, runBatch, where } from '@/platform/database'
import { change } from '../navigation/trail'
import type { Root } from '../root'

export async function handleMuteDuplicate({ setAiToast }: Root, lead: Lead, duplicate: Lead): Promise<void> {
  try {
    await runBatch(db, (batch) => {
      for (const { id } of [lead, duplicate]) batch.update(leadPath(id), { duplicateMuted: true })
    })
    setAiToast({ type: 'success', message: translate('app.muteDuplicateDone') })
  } catch (error) {
    console.error('Nie udało się wygasić alarmu duplikatu:', error)
    setAiToast({ type: 'error', message: translate('app.muteDuplicateError') })
  }
}

/** Lists everybody with this number, the trash included, and says who holds the ones that the list cannot show. */
export async function handleCompareDuplicate(root: Root, phone: string | undefined): Promise<void> {
  // Without the country prefix, which only one of the two may have.
  const numbers = phoneKeys(phone)
  const isShared = (number: string) => root.leads.filter((lead) => phoneKeys(lead.phone).includes(number)).length > 1
  const digits = numbers.find(isShared) ?? numbers[0]
  if (!digits) return
  root.changeListFilters({ isDuplicateMode: true, viewMode: 'all', statusFilter: [], searchTerm: digits })
  root.setTrail(change({ view: 'list', selectedAgentFilter: 'all' }))
  if (root.isActuallyAdminMode) return

  const hasNumber = (lead: Lead) => !isSampleLead(lead) && phoneDigits(lead.phone).includes(digits)
  const active = root.leads.filter(hasNumber)
  const listed = new Set(root.currentLeads.map(({ id }) => id))
  const foreign = active.filter((lead) => !listed.has(lead.id) && !isOwnLead(lead, root.user))
  if (foreign.length === 0) return

  const totalFound = active.length + (await readTrash(root)).filter(hasNumber).length
  const owners = [...new Set(foreign.map(({ agentEmail }) => root.getDisplayName(agentEmail)))].join(', ')
  root.setAiToast({
    type: 'warning',
    stays: true,
    message: translate('sek.App.duplikatNiedostepnyTenNumerIstniejeW', { totalFound, owners }),
  })
}

/** Only for a count, so a failed read counts as none. */
async function readTrash({ user, widziCaleBiuro, servedBossUids }: Root): Promise<Lead[]> {
  const conditions = [where('deleted', '==', true), leadVisibility({ ...user, widziCaleBiuro, servedBossUids })]
  const trash = await readList<LeadIndexRecord>(db, [leadIndexCollection], conditions).catch(() => [])
  return trash.filter(({ isSystemHidden }) => !isSystemHidden)
}
