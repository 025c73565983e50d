/*
 * Puts one finished mailing into the mail queue, addressed to the agent's clients who have an
 * e-mail and are not deleted. A client's place in that list decides the subject variant, the
 * minute of sending and whether the mail failed.
 */
import { ServerTime } from '@/core/database/documents'
import { newMailQueueItem, plainMailTemplate } from '@/core/email/mailQueueItem'
import { mailQueueCollection } from '@/core/database/paths'
import { minutaMs } from '@/core/time/days'
import { type DemoStep, storeAll } from '../demoStep'

const recipients = 24

const template = {
  ...plainMailTemplate(
    'Jedzie Pani/Pan na ferie? Proszę sprawdzić polisę',
    'Dzień dobry, przed wyjazdem warto sprawdzić, czy polisa obejmuje narty i leczenie za granicą. Chętnie pomogę, to dwie minuty rozmowy.',
  ),
  subjectB: 'Narty, góry i polisa: o czym łatwo zapomnieć',
  mainHeadline: 'Spokojny wyjazd',
}

/** Joanna's last campaign from the e-mail studio, with two subjects. */
export default {
  order: 49,
  fill({ documents, people: { agent }, clients, clock, random }) {
    const sentAt = Date.parse(clock.moment(clock.workday(-6), 10 * 60))
    // The filter on email is what allows the non-null assertion on lead.email below. With fewer
    // than 24 such clients the mailing is simply shorter.
    const own = clients.filter((client) => client.agent === agent && client.lead.email && !client.lead.deleted)
    return storeAll(
      documents,
      own.slice(0, recipients).map(({ id, lead }, place) => {
        // Places 3 and 9 fail, and both are odd, so both belong to variant B. A full run of 24
        // leaves 12 sent mails for A and 10 for B.
        const isRefused = place === 9
        const hadNoMailServer = place === 3
        const subjectVariant = place % 2 === 0 ? 'A' : 'B'
        const mail = newMailQueueItem({
          sender: agent,
          to: lead.email!,
          scenario: 'MARKETING',
          template: { ...template, footerCompany: agent.name },
          recipientName: lead.name?.split(' ')[0],
          leadId: id,
          subjectVariant,
        })
        // A failed mail gets neither sentAt nor opened. Sent ones go out a minute apart, so place
        // 5 leaves at 10:05.
        const outcome =
          isRefused || hadNoMailServer
            ? { status: 'error' as const, ...(hadNoMailServer && { hadNoMailServer }) }
            : {
                status: 'sent' as const,
                sentAt: new Date(sentAt + place * minutaMs).toISOString(),
                opened: random.chance(subjectVariant === 'A' ? 0.35 : 0.6),
              }
        // One millisecond per place keeps the queue in list order without two equal times.
        const createdAt = new ServerTime(sentAt + place)
        return [[mailQueueCollection, random.id()], { ...mail, ...outcome, createdAt }] as const
      }),
    )
  },
} satisfies DemoStep
