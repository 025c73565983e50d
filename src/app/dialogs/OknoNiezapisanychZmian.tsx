import { TriangleAlert } from 'lucide-react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { NoticeWindow } from './NoticeWindow'

interface Props {
  /** The form of a new client is being left, not an open card. */
  isNewLead: boolean
  onSave?: () => unknown
  onLeave: () => void
  onKeepEditing: () => void
}

export function OknoNiezapisanychZmian({ isNewLead, onSave, onLeave, onKeepEditing }: Props) {
  const { t } = useText('sek.OknoNiezapisanychZmian')
  const [title, text, saveLabel] = isNewLead
    ? [t('niezapisanyNowyKlient'), t('podyktowalesAlboWpisalesDaneNowegoKlient'), t('dodajKlienta')]
    : [t('wykrytoNiezapisaneDane'), t('probujeszOpuscicKarteKlientaMajacRozgrze'), t('zapiszZmianyIWyjdz')]

  return (
    <NoticeWindow
      icon={TriangleAlert}
      tone="warning"
      caption={t('ostrzezenieSystemowe')}
      title={title}
      text={text}
      onDismiss={onKeepEditing}
      buttons={
        <>
          {onSave && (
            <Button size="lg" variant="primary" onClick={onSave}>
              {saveLabel}
            </Button>
          )}
          <Button size="lg" onClick={onKeepEditing}>
            {t('wrocDoEdycji')}
          </Button>
          <Button size="lg" variant="danger-quiet" onClick={onLeave}>
            {t('wyjdzBezZapisywania')}
          </Button>
        </>
      }
    />
  )
}
