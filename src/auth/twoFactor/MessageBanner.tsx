/*
 * Shows an enrolment message as a banner, or nothing for null; every kind but 'info' is red.
 */
import { Banner } from '@/ui/Banner'
import type { EnrollmentMessage } from './enrollmentMessage'

export function MessageBanner({ message }: { message: EnrollmentMessage | null }) {
  return message && <Banner tone={message.kind === 'info' ? 'success' : 'danger'}>{message.text}</Banner>
}
