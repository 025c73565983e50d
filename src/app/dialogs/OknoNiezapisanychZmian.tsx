import { TriangleAlert } from 'lucide-react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { NoticeWindow } from './NoticeWindow'

interface Props {
  /** What is being left: the form of a new client, an open card, or a screen with a form of its own. */
  place: 'newLead' | 'card' | 'screen'
  onSave?: () => unknown
  onLeave: () => void
  onKeepEditing: () => void
}

export function OknoNiezapisanychZmian({ place, onSave, onLeave, onKeepEditing }: Props) {
  const { t } = useText('sek.OknoNiezapisanychZmian')
  const [title, text, saveLabel] = {
    newLead: [t('niezapisanyNowyKlient'), t('podyktowalesAlboWpisalesDaneNowegoKlient'), t('dodajKlienta')],
    card: [t('wykrytoNiezapisaneDane'), t('probujeszOpuscicKarteKlientaMajacRozgrze'), t('zapiszZmianyIWyjdz')],
    screen: [t('wykrytoNiezapisaneDane'), t('wpisaneDanePrzepadna')],
  }[place]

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
          <Button size="lg" data-zostaw-mikrofon onClick={onKeepEditing}>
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
