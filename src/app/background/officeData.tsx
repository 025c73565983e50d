import { useEffect } from 'react'
import { forgetOfficeData } from '@/reports/structure/officeCache'

/** Whoever signs in next in this tab may direct other offices. */
export default function OfficeData() {
  useEffect(() => forgetOfficeData, [])
  return null
}
