// By what a car is known, however it was typed.
import type { Policy } from '../records/policy'

/**
 * The sale window has no field for the plate, so it is typed behind the product: "OC Fiat Tipo WI 2222B". Models and
 * engines ("BMW 320D", "TDI 150KM"), years and sums ("NNW 10000") are none.
 */
const plateInName =
  /(?<![\w-])(?!OC|NNW|PZU|PLN|EUR)[A-Z]{2,3} ?(?=[A-Z]*\d[A-Z]*\d)(?!\d{4}\b|\d{3}[A-Z]\b|\d+KM)[A-Z\d]{4,5}(?![\w-])/

export function plateOf({ vehiclePlate, product }: Policy, kind: string | undefined): string {
  return lettersOf(vehiclePlate || (kind === 'motor' ? String(product ?? '').match(plateInName)?.[0] : ''))
}

/** Whether a plate alone tells its kind. Beside a product it may be "GAP", which renews no car's liability. */
export function isToldByPlate({ product, vehiclePlate }: Pick<Policy, 'product' | 'vehiclePlate'>): boolean {
  return !product && /\d/.test(vehiclePlate ?? '')
}

export function isOtherCar(one: Policy, other: Policy): boolean {
  const [plate, otherPlate] = [one, other].map((policy) => plateOf(policy, policy.policyCategory))
  return !!plate && !!otherPlate && plate !== otherPlate
}

export function vinOf({ vehicleVin }: Policy): string {
  return lettersOf(vehicleVin)
}

/** An O that was typed for a zero is the same car. */
function lettersOf(text: string | undefined): string {
  return text ? String(text).replace(/\W/g, '').toUpperCase().replaceAll('O', '0') : ''
}
