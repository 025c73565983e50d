/** Somebody who works in the office. */
export interface TeamMember {
  id: string
  name?: string
  email: string
  isBlocked?: boolean
}
