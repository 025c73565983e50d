import type { Stored } from '../database/documents'
import type { Organization } from '../records/organization'

/** The owner's office comes about with its first setting, before anybody has named it: its id stands in. */
export function officeName({ id, companyName, name }: Stored<Organization>): string {
  return companyName || name || id
}
