/*
 * Gathers the small signs: badges, deadline marks, counts, chips, avatars, icon tiles and logos.
 * Tones and lead statuses come from the shared tables, so an entry added there appears here
 * without an edit. Deadlines and office logos are prepared once when the module loads, and the
 * component just maps over them without any state.
 */
import { Bell, Phone } from 'lucide-react'
import { leadStatusColors } from '@/core/leads/leadVocabulary'
import { kolorAwatara } from '@/core/people/people'
import { isoDateInDays } from '@/core/time/today'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { Count } from '@/ui/Count'
import { Dot } from '@/ui/Dot'
import { IconTile } from '@/ui/IconTile'
import { LanguageSwitcher } from '@/ui/LanguageSwitcher'
import { LogoBiuraWMenu } from '@/ui/LogoBiuraWMenu'
import { LogoMark } from '@/ui/LogoMark'
import { StatusBadge } from '@/ui/StatusBadge'
import { softTones, type Tone } from '@/ui/tones'
import { ZnacznikTerminu } from '@/ui/ZnacznikTerminu'
import { Row } from '../Row'

/**
 * Object.keys is typed as string[], hence the cast; it holds as long as softTones has no keys
 * beyond Tone.
 */
const tones = Object.keys(softTones) as Tone[]
/**
 * Day offsets from today cover a date that has passed, today itself and three later ones. They are
 * computed at import, so a page left open overnight keeps the old dates until it is reloaded. The
 * offsets must differ, as the resulting dates serve as keys.
 */
const deadlines = [-2, 0, 3, 10, 30].map((days) => isoDateInDays(days))
/**
 * Three drawings on the same 320 by 200 canvas: a 100 by 100 emblem with 110 empty on either side
 * and 50 above and below, then dark lettering and white lettering. Together they show how the logo
 * slot copes with wide margins and with light or dark artwork. encodeURIComponent is needed
 * because characters such as < and the quotes can't stand raw in the URL; < becomes %3C.
 */
const officeLogos = [
  '<rect x="110" y="50" width="100" height="100" rx="12" fill="teal"/><circle cx="160" cy="100" r="24" fill="white"/>',
  '<text x="20" y="120" font-size="72" font-family="serif" fill="navy">Lipowa</text>',
  '<text x="20" y="120" font-size="72" font-family="serif" fill="white">Lipowa</text>',
].map(
  (drawing) =>
    `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="320" height="200">${drawing}</svg>`)}`,
)

/**
 * The status badges and the dots use the same keys in one Row, which works because React matches
 * keys within each mapped array separately. The count of 140 with max 99 shows a value over its
 * limit.
 */
export default function Signs() {
  return (
    <Card className="space-y-3">
      <Row>
        {tones.map((tone) => (
          <Badge key={tone} tone={tone}>
            {tone}
          </Badge>
        ))}
        <Badge icon={Bell}>15 min przed</Badge>
        {deadlines.map((day) => (
          <ZnacznikTerminu key={day} data={day} />
        ))}
        <Count value={12} />
        <Count value={2} tone="accent" />
        <Count value={140} max={99} tone="danger" />
      </Row>
      <Row>
        {leadStatusColors.map(({ status }) => (
          <StatusBadge key={status} status={status} />
        ))}
        {leadStatusColors.map(({ status, colorClass }) => (
          <Dot key={status} className={colorClass} />
        ))}
      </Row>
      <Row>
        <Chip>Kontakt</Chip>
        <Chip pressed count={4}>
          Umówiony
        </Chip>
        <Chip pressed tone="danger">
          Pilne
        </Chip>
        <Chip dot="orange" removable>
          VIP
        </Chip>
        <Chip disabled>Sprzedaż</Chip>
        <Avatar name="Paulina Wilczek" />
        <Avatar name="Paulina Wilczek" active />
        <Avatar name="Studio Kreska" company />
        <Avatar name="Joanna Malinowska" color={kolorAwatara('joanna')} size="lg" />
        {tones.map((tone) => (
          <IconTile key={tone} icon={Phone} tone={tone} />
        ))}
      </Row>
      <div className="flex flex-wrap items-center gap-6">
        <LogoMark size={48} />
        {officeLogos.map((logo) => (
          <LogoBiuraWMenu key={logo} logo={logo} nazwa="Biuro Lipowa" />
        ))}
        <LanguageSwitcher variant="mini" />
      </div>
      <LanguageSwitcher />
    </Card>
  )
}
