import { ArrowRight, Square } from 'lucide-react'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'
import type { SectionLook } from './briefingSections'

const forms = { quote: 'italic', strong: 'font-semibold', warning: 'font-semibold text-danger-text', checklist: '' }

export function BriefingSection({ icon, tone, titleKey, form, content }: SectionLook & { content: string | string[] }) {
  const { t } = useText()
  const Bullet = form === 'checklist' ? Square : ArrowRight

  return (
    <section className="flex gap-3">
      <IconTile icon={icon} tone={tone} />
      <div className="min-w-0 flex-1 wrap-break-word">
        <h3 className="caption mb-0.5">{t(titleKey)}</h3>
        {typeof content === 'string' ? (
          <p className={form && forms[form]}>{form === 'quote' ? <q>{content}</q> : content}</p>
        ) : (
          <ul className="space-y-1">
            {content.map((line, place) => (
              <li key={place} className="flex gap-2">
                <Bullet size={14} className="mt-0.75 text-muted" />
                {line}
              </li>
            ))}
          </ul>
        )}
      </div>
    </section>
  )
}
