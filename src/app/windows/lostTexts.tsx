import { FileX } from 'lucide-react'
import { useDeferredValue } from 'react'
import { Button } from '@/ui/Button'
import { CopyButton } from '@/ui/CopyButton'
import { Dialog } from '@/ui/Dialog'
import { closeLostTexts, useLostTexts } from '@/ui/lostTexts'
import { useText } from '@/ui/useText'

/** It comes while somebody types, so no key closes it. */
export default function LostTexts() {
  const { t } = useText()
  // A form that gives words back as it opens comes first: its window would hide this one from screen readers.
  const texts = useDeferredValue(useLostTexts())
  if (texts.length === 0) return null

  return (
    <Dialog
      icon={FileX}
      title={t('sek.LostTexts.tytul')}
      forReading
      footer={
        <Button size="lg" onClick={closeLostTexts}>
          {t('kit.close')}
        </Button>
      }
    >
      <p className="text-soft">{t('sek.LostTexts.opis')}</p>
      <ul className="space-y-3">
        {texts.map(({ id, about, text }) => (
          <li key={id} className="panel flex items-start gap-3 p-3">
            <div className="min-w-0 flex-1">
              <h3 className="font-semibold">{about || t('sek.LostTexts.nieznanyKlient')}</h3>
              <p className="wrap-anywhere whitespace-pre-wrap select-text">{text}</p>
            </div>
            <CopyButton text={text} />
          </li>
        ))}
      </ul>
    </Dialog>
  )
}
