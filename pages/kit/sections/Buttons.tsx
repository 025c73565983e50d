/*
 * Renders the button family in one card. A nested loop crosses every variant with every size and
 * adds three fixed states per variant, while a last row holds single examples of the other button
 * components. The component keeps no state of its own: clicks on the size samples and files given
 * to FileButton just start the shared delay from samples.
 */
import { Bell, Check, ChevronDown, ExternalLink, Pencil, Pin, Plus, Square, Trash2 } from 'lucide-react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { CopyButton } from '@/ui/CopyButton'
import { FileButton } from '@/ui/FileButton'
import { IconButton } from '@/ui/IconButton'
import { LinkButton } from '@/ui/LinkButton'
import { Row } from '../Row'
import { pretendToWork } from '../samples'

/**
 * The const assertion keeps the literal types, so the mapped values fit a prop that accepts only
 * certain names; a plain array would widen them to string. Each name also serves as the React key
 * and must stay unique.
 */
const variants = ['primary', 'secondary', 'ghost', 'danger', 'danger-quiet'] as const
const sizes = ['sm', 'md', 'lg', 'touch'] as const

/**
 * Five variants times seven buttons (four sizes, one with an icon, one busy, one disabled) give 35
 * buttons in five rows. A name added to either array extends the grid without touching the markup.
 */
export default function Buttons() {
  return (
    <Card className="space-y-3">
      {variants.map((variant) => (
        <Row key={variant}>
          {sizes.map((size) => (
            <Button key={size} variant={variant} size={size} onClick={pretendToWork}>
              Zapisz
            </Button>
          ))}
          <Button variant={variant} icon={Plus}>
            Nowy Klient
          </Button>
          <Button variant={variant} icon={Check} busy>
            Zapisuję
          </Button>
          <Button variant={variant} disabled>
            Dane
          </Button>
        </Row>
      ))}
      <Row>
        <Button pressed>Zaznacz</Button>
        <Button variant="ghost" iconEnd={ChevronDown}>
          Wiek: 30-∞
        </Button>
        <LinkButton href="#Buttons" icon={ExternalLink}>
          Otwórz OWU
        </LinkButton>
        <FileButton onFiles={pretendToWork}>Import CSV</FileButton>
        <CopyButton text="PL-2026-004417">Kopiuj numer</CopyButton>
        <CopyButton text="PL-2026-004417" />
        <IconButton label="Edytuj" icon={Pencil} />
        <IconButton label="Edytuj" icon={Pencil} size="sm" idle />
        <IconButton label="Edytuj" icon={Pencil} variant="secondary" />
        <IconButton label="Edytuj" icon={Pencil} disabled />
        <IconButton label="Zapisz" icon={Check} variant="primary" />
        <IconButton label="Zapisz" icon={Check} busy />
        <IconButton label="Usuń" icon={Trash2} variant="danger-quiet" />
        <IconButton label="Przypnij" icon={Pin} pressed />
        <IconButton label="Zatrzymaj dyktowanie" icon={Square} recording />
        <IconButton label="Powiadomienia" icon={Bell} count={2} />
      </Row>
    </Card>
  )
}
