import { ArrowDown, ArrowUp, Images, Trash2 } from 'lucide-react'
import { emailBlockTypes } from '@/core/email/emailStyles'
import { firstNamePlaceholder } from '@/core/email/renderEmailHtml'
import { completeLink } from '@/core/texts/links'
import type { EmailBlock } from '@/core/records/messages'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { Segments } from '@/ui/Segments'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { withImageLayout } from './studioTemplate'

const markers = ['01', '✓', '★', '→', '💡', '⚠️', '🛡️', '📞']
const longestHeading = 300
const longestText = 5000

interface FieldsProps {
  block: EmailBlock
  change: (changes: Partial<EmailBlock>) => void
  onLibrary: () => void
}

interface Props extends FieldsProps {
  isFirst: boolean
  isLast: boolean
  onMove: (step: -1 | 1) => void
  onDelete: () => void
}

export function BlockEditor({ isFirst, isLast, onMove, onDelete, ...props }: Props) {
  const { t } = useText('sek.AgentEmailStudio')
  const { t: text } = useText()
  const { block, change } = props
  const name = text(emailBlockTypes.find(({ type }) => type === block.type)?.labelKey ?? '')
  const Fields = fieldsOf[block.type]

  return (
    <section aria-label={name} className="flex flex-col gap-3 border-t pt-3">
      <div className="flex flex-wrap items-center gap-2">
        <h3 className="flex-1 font-semibold">{name}</h3>
        <Segments
          value={block.align ?? 'left'}
          onChange={(align) => change({ align })}
          options={[
            { value: 'left', label: t('doLewej') },
            { value: 'center', label: t('doSrodka') },
            { value: 'right', label: t('doPrawej') },
            ...(block.type === 'text' ? [{ value: 'justify', label: t('wyjustuj') } as const] : []),
          ]}
        />
        <span className="flex">
          <IconButton
            icon={ArrowUp}
            label={text('emailStudio.moveBlockUp')}
            disabled={isFirst}
            onClick={() => onMove(-1)}
          />
          <IconButton
            icon={ArrowDown}
            label={text('emailStudio.moveBlockDown')}
            disabled={isLast}
            onClick={() => onMove(1)}
          />
          <IconButton icon={Trash2} variant="danger-quiet" label={text('common.delete')} onClick={onDelete} />
        </span>
      </div>
      {Fields && <Fields {...props} />}
    </section>
  )
}

function TextFields({ block, change }: FieldsProps) {
  const { t } = useText('emailStudio')
  return (
    <>
      <PoleTekstowe
        wiersze={4}
        max={longestText}
        podpowiedz={t('textBlockPlaceholder')}
        value={block.content}
        onChange={(content) => change({ content })}
      />
      <div className="flex flex-wrap gap-2">
        <Segments
          value={block.textSize ?? 'normal'}
          onChange={(textSize) => change({ textSize })}
          options={[
            { value: 'small', label: t('fontSizeSmall') },
            { value: 'normal', label: t('fontSizeStandard') },
            { value: 'lead', label: t('fontSizeLead') },
            { value: 'title', label: t('fontSizeTitle') },
          ]}
        />
        <Segments
          value={block.textWeight ?? 'normal'}
          onChange={(textWeight) => change({ textWeight })}
          options={[
            { value: 'light', label: t('fontWeightLight') },
            { value: 'normal', label: t('fontWeightMedium') },
            { value: 'bold', label: t('fontWeightBold') },
            { value: 'black', label: t('fontWeightBlack') },
          ]}
        />
        <Button size="sm" onClick={() => change({ content: `${block.content ?? ''}${firstNamePlaceholder()}` })}>
          {t('insertNameButton')}
        </Button>
      </div>
    </>
  )
}

function HeadingFields({ block, change }: FieldsProps) {
  const { t } = useText('sek.AgentEmailStudio')
  return (
    <>
      <PoleTekstowe
        wiersze={2}
        tryb="krotkie"
        max={longestHeading}
        podpowiedz={t('wpiszNaglowek')}
        value={block.content}
        onChange={(content) => change({ content })}
      />
      <div className="flex flex-wrap gap-2">
        <Segments
          value={block.size ?? 'big'}
          onChange={(size) => change({ size })}
          options={[
            { value: 'big', label: t('rozmDuzy') },
            { value: 'small', label: t('rozmMniejszy') },
          ]}
        />
        <Segments
          value={block.weight ?? 'normal'}
          onChange={(weight) => change({ weight })}
          options={[
            { value: 'normal', label: t('grubZwykly') },
            { value: 'bold', label: t('grubPogrubiony') },
          ]}
        />
      </div>
    </>
  )
}

function ImageFields({ block, change, onLibrary }: FieldsProps) {
  const { t } = useText('sek.AgentEmailStudio')
  const { t: text } = useText('emailStudio')
  const isSide = block.layout === 'left' || block.layout === 'right'
  return (
    <>
      <div className="flex gap-2">
        <TextInput
          className="flex-1"
          aria-label={text('imageUrlPlaceholder')}
          placeholder={text('imageUrlPlaceholder')}
          value={block.url}
          onChange={(url) => change({ url })}
        />
        <Button size="lg" icon={Images} onClick={onLibrary}>
          {text('libraryButton')}
        </Button>
      </div>
      <div className="flex flex-wrap items-center gap-3">
        <Segments
          value={block.layout ?? 'full'}
          onChange={(layout) => change(withImageLayout(block, layout))}
          options={[
            { value: 'full', label: t('ukladPelny') },
            { value: 'left', label: t('obrazekZLewej') },
            { value: 'right', label: t('obrazekZPrawej') },
          ]}
        />
        <SizeSlider
          min={20}
          max={isSide ? 50 : 100}
          unit="%"
          value={Number(block.imageWidth ?? 100)}
          onChange={(imageWidth) => change({ imageWidth })}
        />
      </div>
      {isSide && (
        <PoleTekstowe
          wiersze={3}
          podpowiedz={text('imageSideTextPlaceholder')}
          value={block.content}
          onChange={(content) => change({ content })}
        />
      )}
      <TextInput
        aria-label={t('opisObrazkaPokazeSieGdySkrzynka')}
        placeholder={t('opisObrazkaPokazeSieGdySkrzynka')}
        value={block.alt}
        onChange={(alt) => change({ alt })}
      />
    </>
  )
}

interface SizeSliderProps {
  min: number
  max: number
  unit: string
  value: number
  onChange: (value: number) => void
}

export function SizeSlider({ unit, value, onChange, ...range }: SizeSliderProps) {
  const { t } = useText('emailStudio')
  return (
    <label className="flex items-center gap-2 text-sm">
      {t('sizeLabel')}
      <input type="range" {...range} value={value} onChange={({ target }) => onChange(Number(target.value))} />
      <span className="num">
        {value}
        {unit}
      </span>
    </label>
  )
}

function CardFields({ block, change }: FieldsProps) {
  const { t } = useText('emailStudio')
  return (
    <>
      <TextInput
        aria-label={t('cardTitlePlaceholder')}
        placeholder={t('cardTitlePlaceholder')}
        value={block.title}
        onChange={(title) => change({ title })}
      />
      <PoleTekstowe
        wiersze={2}
        podpowiedz={t('cardDescPlaceholder')}
        value={block.desc}
        onChange={(desc) => change({ desc })}
      />
    </>
  )
}

function ButtonFields({ block, change }: FieldsProps) {
  const { t } = useText('sek.AgentEmailStudio')
  const { t: text } = useText('emailStudio')
  return (
    <>
      <div className="flex flex-wrap gap-2">
        <TextInput
          className="flex-1 basis-40"
          aria-label={text('buttonTextPlaceholder')}
          placeholder={text('buttonTextPlaceholder')}
          value={block.text}
          onChange={(label) => change({ text: label })}
        />
        <TextInput
          className="flex-1 basis-40"
          inputMode="url"
          aria-label={text('buttonUrlPlaceholder')}
          placeholder={text('buttonUrlPlaceholder')}
          value={block.url}
          onChange={(url) => change({ url })}
          onBlur={() => change({ url: completeLink(block.url) })}
        />
      </div>
      <Field label={t('ksztalt')}>
        <Segments
          value={block.buttonStyle ?? 'square'}
          onChange={(buttonStyle) => change({ buttonStyle })}
          options={[
            { value: 'square', label: t('ksztProstokat') },
            { value: 'rounded', label: t('ksztZaokraglony') },
            { value: 'pill', label: t('ksztPigulka') },
            { value: 'outline', label: t('ksztObrys') },
            { value: 'link', label: t('ksztSamOdnosnik') },
          ]}
        />
      </Field>
      {block.buttonStyle !== 'link' && (
        <Checkbox
          label={t('naCalaSzerokosc')}
          checked={block.fullWidth}
          onChange={(fullWidth) => change({ fullWidth })}
        />
      )}
      <p className="caption">{t('wyrownaniePrzyciskuLewoSrodekPrawoUstawi')}</p>
    </>
  )
}

function EyebrowFields({ block, change }: FieldsProps) {
  const { t } = useText('sek.AgentEmailStudio')
  return (
    <>
      <TextInput
        aria-label={t('malaEtykietaNadNaglowkiem')}
        placeholder={t('malaEtykietaNadNaglowkiem')}
        value={block.content}
        onChange={(content) => change({ content })}
      />
      <Field label={t('kolor')}>
        <Segments
          value={block.color ?? 'accent'}
          onChange={(color) => change({ color })}
          options={[
            { value: 'accent', label: t('kolGlowny') },
            { value: 'second', label: t('kolDrugi') },
          ]}
        />
      </Field>
    </>
  )
}

function NumberedFields({ block, change }: FieldsProps) {
  const { t } = useText('sek.AgentEmailStudio')
  return (
    <>
      <div className="flex gap-2">
        <TextInput
          className="w-20"
          aria-label={t('znak')}
          placeholder="01"
          value={block.number}
          onChange={(number) => change({ number })}
        />
        <TextInput
          className="flex-1"
          aria-label={t('tytulPunktu')}
          placeholder={t('tytulPunktu')}
          value={block.title}
          onChange={(title) => change({ title })}
        />
      </div>
      <PoleTekstowe
        wiersze={2}
        podpowiedz={t('krotkieWyjasnienie')}
        value={block.desc}
        onChange={(desc) => change({ desc })}
      />
      <div className="flex flex-wrap gap-4">
        <Field label={t('znak')}>
          <Segments
            value={String(block.number ?? '01')}
            onChange={(number) => change({ number })}
            options={markers.map((value) => ({ value, label: value }))}
          />
        </Field>
        <Field label={t('oprawa')}>
          <Segments
            value={block.markerStyle ?? 'plain'}
            onChange={(markerStyle) => change({ markerStyle })}
            options={[
              { value: 'plain', label: t('znakKolor') },
              { value: 'plainDark', label: t('znakCzarny') },
              { value: 'circle', label: t('znakKolko') },
              { value: 'square', label: t('znakKwadrat') },
            ]}
          />
        </Field>
      </div>
    </>
  )
}

function DividerFields() {
  const { t } = useText('sek.AgentEmailStudio')
  return <p className="caption">{t('liniaOddzielajaca')}</p>
}

const fieldsOf: Partial<Record<EmailBlock['type'], (props: FieldsProps) => React.ReactNode>> = {
  text: TextFields,
  heading: HeadingFields,
  image: ImageFields,
  card: CardFields,
  button: ButtonFields,
  eyebrow: EyebrowFields,
  numbered: NumberedFields,
  divider: DividerFields,
}
