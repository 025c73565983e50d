/*
 * Turns a catalogue product and a client into a policy sold on a given day. The product fixes the
 * kind of cover and the usual amounts, chance varies them, and the clock decides how far the
 * policy has come: still processing, running or renewed. `membersOf` and `subjectOf` add whom and
 * what it covers, drawing from the same `Random`, so the order of the fields in the result is also
 * the order of the draws.
 */
import { addDaysIso, addYearsIso } from '@/core/time/days'
import { formatAmount2 } from '@/core/amounts/formatAmounts'
import { endOfCover, isGroupClient, kategorieRocznejSkladki, newMainMember, newMember } from '@/core/policies/policies'
import type { LeadFields } from '@/core/records/lead'
import type { Policy, PolicyMember, PolicySubject } from '@/core/records/policy'
import type { OfficeClock } from '../officeClock'
import type { Random } from '../seededRandom'
import { officeInsurers } from '../staff'
import { inventName } from './inventContact'
import { type Product, type ProductKey, products } from './products'

export function inventPolicy(
  key: ProductKey,
  lead: LeadFields,
  soldOn: string,
  clock: OfficeClock,
  random: Random,
): Policy {
  // Widened to `Product` because the catalogue's own type lacks `insurer` and `years` on entries
  // that leave them out.
  const { category, name, insurer, scope, premium, sum, years = 1 }: Product = products[key]
  // Drawn even if the product names its own insurer, so the draws that follow don't depend on
  // that.
  const anyInsurer = random.pick(officeInsurers)
  const size = random.between(6, 16) / 10
  const startDate = addDaysIso(soldOn, 1)
  // ISO dates compare correctly as text. A sale nine days ago is fresh, one ten days ago no longer
  // is.
  const isFresh = soldOn > addDaysIso(clock.today, -10)
  const isAnnual = kategorieRocznejSkladki.includes(category)
  // The premium is rounded to a multiple of 12, so a monthly instalment has no fraction: 2200 at
  // size 0.7 is 1540, which becomes 128 * 12 = 1536.
  return {
    id: random.id(),
    insurer: insurer ?? anyInsurer,
    product: name,
    number: `${soldOn.slice(0, 4)}/${random.between(1_000_000, 9_999_999)}`,
    policyCategory: category,
    premium: formatAmount2(Math.round((premium * size) / 12) * 12),
    paymentFrequency: isAnnual ? 'annual' : 'monthly',
    paymentMethod: isGroupClient(lead) ? 'company_transfer' : random.pick(['manual', 'direct_debit', 'card']),
    sumInsured: String(Math.round(sum * size)),
    startDate,
    // A yearly policy has been renewed at its anniversary.
    endDate: endOfCover(startDate, years === 1 && addYearsIso(startDate, 1) <= clock.today ? 2 : years),
    scope,
    members: membersOf(key, lead, random),
    documents: [],
    policyStatus: isFresh
      ? 'processing'
      : random.weighted([
          ['active', 88],
          ['unpaid', 4],
          ['followup', 3],
          ['upsell', 3],
          ['resignation', 2],
        ]),
    commissionType: key === 'group' ? 'inkaso' : 'upfront',
    anniversaryReminderDays: 30,
    birthdayReminderDays: 2,
    ...subjectOf(key, lead, random),
  }
}

function membersOf(key: ProductKey, lead: LeadFields, random: Random): PolicyMember[] {
  if (!isGroupClient(lead)) return [newMainMember(lead.name, 'Główny ubezpieczony', lead.birthdate)]
  // Only the `group` product lists employees; other products of such a client name the decision
  // maker alone.
  const employees = Array.from({ length: key === 'group' ? random.between(4, 10) : 0 }, () => inventName(random))
  return [newMainMember(lead.contactPerson, 'Decydent'), ...employees.map((name) => newMember(name, 'Podstawowy'))]
}

function subjectOf(key: ProductKey, lead: LeadFields, random: Random): PolicySubject {
  switch (key) {
    // The car comes from the client's own life profile where it has one, so that card and policy
    // agree.
    case 'motor':
      return {
        vehicleModel: lead.lifeProfile?.facts?.find(({ type }) => type === 'car')?.label ?? 'Kia Ceed',
        vehiclePlate: `PO ${random.between(10_000, 99_999)}`,
        vehicleYear: String(random.between(2014, 2023)),
      }
    case 'house':
      return { propertyAddress: lead.address, propertyKind: 'Dom', propertyArea: '160' }
    case 'flat':
      return { propertyAddress: lead.address, propertyKind: 'Mieszkanie', propertyArea: '48' }
    case 'travel':
      return { travelDestination: 'Europa', travelPersons: '2' }
    case 'liability':
      return { subjectDescription: 'Działalność fizjoterapeuty' }
    case 'pet':
      return { subjectDescription: 'Beagle, 4 lata' }
    case 'business':
    case 'fleet':
    case 'group':
      return { businessLocation: lead.address }
    // Life, health, savings, accident and farm policies carry no fields about a subject.
    default:
      return {}
  }
}
