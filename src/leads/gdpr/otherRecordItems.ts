/*
 * Turns the cards and calls found for a client into one flat list for the screen, cards first and
 * calls after them. The caller's nameOf puts a name to an adviser's email.
 */
import { translateMask } from '@/core/leads/maskLead'
import type { OtherRecords } from '@/core/leads/otherRecords'
import { formatDateTime } from '@/core/time/formatDates'
import { translate, withColon } from '@/core/texts/text'

export interface OtherRecordItem {
  id: string
  label: string
  hint: string
}

/** What else an office has at a client's number, as the screen names it. */
export function otherRecordItems({ cards, calls }: OtherRecords, nameOf: (email: string) => string): OtherRecordItem[] {
  return [
    ...cards.map(({ id, name, agentEmail, isDeletedForGood }) => {
      // An empty agentEmail keeps adviser falsy, so the filter drops it and the hint has no
      // dangling dot.
      const adviser = agentEmail && `${withColon(translate('userMgmt.roleAdvisor'))} ${nameOf(agentEmail)}`
      const hint = [adviser, isDeletedForGood && translate('gdpr.deletedForGood')].filter(Boolean).join(' · ')
      return { id, label: translateMask(name) || translate('emailStudio.noName'), hint }
    }),
    ...calls.map(({ id, name, createdAt }) => ({
      id,
      label: `${withColon(translate('secretariat.secInbound'))} ${name}`,
      hint: formatDateTime(createdAt),
    })),
  ]
}
