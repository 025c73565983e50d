/*
 * Builds an adviser's disclosure from his name and phone, with one list of insurers shared by all
 * advisers.
 */
import type { ProfilIdd } from '@/core/records/user'
import { type Product, products } from './clients/products'
import { type DemoPerson, officeInsurers } from './staff'

const insurersOfProducts = Object.values<Product>(products).flatMap(({ insurer }) => insurer ?? [])
/**
 * The set keeps an insurer named by several sources from appearing twice.
 */
const towarzystwaLista = [...new Set([...officeInsurers, ...insurersOfProducts])]

/** What an adviser must tell clients about himself. */
export function iddOf({ name, phone }: Pick<DemoPerson, 'name' | 'phone'>) {
  // The last five digits of the phone make the number: `+48600100203` gives `11200203/A`.
  return {
    imieNazwisko: name,
    numerRpu: `112${phone.slice(-5)}/A`,
    status: 'multiagencja',
    towarzystwaLista,
    towarzystwa: towarzystwaLista.join(', '),
  } satisfies ProfilIdd
}
