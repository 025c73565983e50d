import { publicUrl } from '../settings'

/** The public page of a job offer. The source tells later through which advertisement somebody came. */
export function linkOfertyPracy(offerId: string, source = ''): string {
  return `${publicUrl}/praca/${offerId}${source && `?z=${encodeURIComponent(source)}`}`
}
