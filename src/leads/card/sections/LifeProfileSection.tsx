import { BookHeart } from 'lucide-react'
import { countFacts, topFacts } from '@/core/leads/lifeFacts'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import type { CardProps, CardSection } from '../cardProps'
import { FactList } from '../life/FactList'
import { factCaption } from '../life/lifeCaptions'
import { Opportunities } from '../life/Opportunities'

export default {
  place: 'top',
  order: 50,
  when: ({ lead }) => countFacts(lead.lifeProfile?.facts) > 0,
  Component: LifeProfileSection,
} satisfies CardSection

/** What has been learnt of the client's life, and the policies that it calls for. */
function LifeProfileSection(card: CardProps) {
  const { t } = useText('lifeProfile')
  const { lead, viewer, memory } = card
  const telling = topFacts(lead.lifeProfile?.facts)
  const hidden = countFacts(lead.lifeProfile?.facts) - telling.length
  const isOpen = memory.lifeProfileOpenFor === lead.id
  const invitation = hidden > 0 ? t('more', { count: hidden }) : t('edit')

  return (
    <section className="flex flex-col gap-2">
      <div className="flex flex-wrap items-center gap-1.5">
        <h3 className="mr-1.5 flex items-center gap-2 font-semibold narrow:-order-2 narrow:basis-3/5 narrow:grow">
          <BookHeart className="text-muted" />
          {t('title')}
        </h3>
        {telling.map((fact) => (
          <span
            key={fact.id}
            className="max-w-full truncate rounded-full bg-fill-strong px-2.5 py-1 text-xs font-medium text-soft"
          >
            {factCaption(fact)}
          </span>
        ))}
        {(viewer.mayEdit || hidden > 0) && (
          <Button
            size="sm"
            variant="ghost"
            className="narrow:-order-1 touch:-my-2 narrow:basis-1/3 narrow:justify-end"
            aria-expanded={isOpen}
            onClick={() => memory.setLifeProfileOpenFor(isOpen ? null : lead.id)}
          >
            {isOpen ? t('hide') : invitation}
          </Button>
        )}
      </div>
      {isOpen && <FactList {...card} />}
      <Opportunities {...card} />
    </section>
  )
}
