/*
 * Draws the choices of colour, width, font and layer, for the side panel and for the popover of
 * the bottom bar. Values flow one way: panel says what is current, and a choice goes to a setter
 * together with editor, with no copy kept here. Presets are first turned into pairs of value and
 * label, which the inputs take. Some groups depend on the tool or on the selection, while the rest
 * are shown at all times.
 */
import { ArrowDown, ArrowUp, ArrowDownToLine, ArrowUpToLine } from 'lucide-react'
import { Button } from '@/ui/Button'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { bringSelectionToFront, moveSelectionLayer, sendSelectionToBack } from '../editing/arrange'
import { setFillColor, setStrokeColor, setStyle, setTextColor, setToolSize, toggleDash } from '../editing/styles'
import type { BoardEditor, PanelValues } from '../model/boardEditor'
import {
  fillColors,
  fontFamilies,
  fontSizes,
  laserTimes,
  lineWidths,
  markerWidths,
  noStroke,
  penWidths,
  strokeColors,
  textColors,
} from '../model/presets'
import { ConnectorPanel } from './ConnectorPanel'
import { Group } from './Group'
import { Swatches } from './Swatches'

/**
 * panel is only read here, and changes go through editor.
 */
interface Props {
  editor: BoardEditor
  panel: PanelValues
}

export function StylePanel({ editor, panel }: Props) {
  const { t } = useText('diagramEditor')
  // Two lookups, as the presets carry full keys while the captions below use short ones under
  // 'diagramEditor'.
  const { t: full } = useText()
  const { tool, strokeColor, fillColor, sw, fontFamily, fontSize, textColor, dashLine, darkMode } = panel

  // The type parameter keeps numbers as numbers and fonts as strings, so the setters receive the
  // right type. In a .tsx file its comma keeps <Value,> from being read as a tag.
  const labelled = <Value,>(presets: readonly { value: Value; labelKey: string }[]) =>
    presets.map(({ value, labelKey }) => ({ value, label: full(labelKey) }))
  // Colours have no keys of their own, so 'none' and '#ffffff' get a word and any other shows its
  // code, such as '#e03131'.
  const named = (colors: readonly string[]) =>
    colors.map((value) => ({
      value,
      label: value === noStroke ? t('noStroke') : value === '#ffffff' ? t('white') : value,
    }))
  // The rest pattern leaves light and dark in colors, and darkMode picks the one to offer. The
  // chosen value itself is passed on, so yellow picked on a dark board is set as '#3d3000'.
  const fills = fillColors.map(({ labelKey, ...colors }) => ({
    value: darkMode ? colors.dark : colors.light,
    label: full(labelKey),
  }))
  /** A width or size that came with an element and is none of the presets still shows. */
  const withCurrent = (options: { value: number; label: string }[], value: number) =>
    options.some((option) => option.value === value) ? options : [...options, { value, label: String(value) }]

  // A stroke width of 3 lists 1.5, 2.5, 4 and then 3, labelled "3", while 2.5 adds nothing. Font
  // sizes work the same way, but font families and the tools' own sizes offer the presets alone.
  // At most one of the pen, marker and laser groups appears, since there is a single current tool.
  // ConnectorPanel can stand here without a condition because it draws nothing unless a connector
  // is selected.
  return (
    <div className="flex flex-col gap-3.5">
      <Group title={t('strokeColorLabel')}>
        <Swatches
          label={t('strokeColorLabel')}
          colors={named(strokeColors)}
          value={strokeColor}
          onChange={(color) => setStrokeColor(editor, color)}
        />
      </Group>
      <Group title={t('fillColorLabel')}>
        <Swatches
          label={t('fillColorLabel')}
          colors={fills}
          value={fillColor}
          onChange={(color) => setFillColor(editor, color)}
        />
      </Group>
      <Group title={t('strokeWidth')}>
        <Select
          label={t('strokeWidth')}
          size="sm"
          options={withCurrent(labelled(lineWidths), sw)}
          value={sw}
          onChange={(width) => setStyle(editor, { sw: width })}
        />
      </Group>
      {tool === 'p' && (
        <Group title={t('brushWidth')}>
          <Segments
            label={t('brushWidth')}
            block
            options={labelled(penWidths)}
            value={panel.penSw}
            onChange={(penSw) => setToolSize(editor, { penSw })}
          />
        </Group>
      )}
      {tool === 'm' && (
        <Group title={t('highlighterWidth')}>
          <Segments
            label={t('highlighterWidth')}
            block
            options={labelled(markerWidths)}
            value={panel.markerSw}
            onChange={(markerSw) => setToolSize(editor, { markerSw })}
          />
        </Group>
      )}
      {tool === 'laser' && (
        <Group title={t('laserFadeSpeed')}>
          <Segments
            label={t('laserFadeSpeed')}
            block
            options={labelled(laserTimes)}
            value={panel.laserFadeMs}
            onChange={(laserFadeMs) => setToolSize(editor, { laserFadeMs })}
          />
        </Group>
      )}
      {panel.hasSelection && <LayerButtons editor={editor} />}
      <Group title={t('fontFamilyLabel')}>
        <Select
          label={t('fontFamilyLabel')}
          size="sm"
          options={labelled(fontFamilies)}
          value={fontFamily}
          onChange={(family) => setStyle(editor, { fontFamily: family })}
        />
      </Group>
      <Group title={t('fontSizeLabel')}>
        <Select
          label={t('fontSizeLabel')}
          size="sm"
          options={withCurrent(
            fontSizes.map((value) => ({ value, label: `${value}px` })),
            fontSize,
          )}
          value={fontSize}
          onChange={(size) => setStyle(editor, { fontSize: size })}
        />
      </Group>
      <Group title={t('textColorLabel')}>
        <Swatches
          label={t('textColorLabel')}
          colors={named(textColors)}
          value={textColor}
          onChange={(color) => setTextColor(editor, color)}
        />
      </Group>
      <Button size="sm" block pressed={dashLine} onClick={() => toggleDash(editor)}>
        {t('dashedLine')}
      </Button>
      <ConnectorPanel editor={editor} panel={panel} />
    </div>
  )
}

/**
 * Shown only while something is selected. Being a component of its own, it can call its hook
 * although it is drawn conditionally.
 */
function LayerButtons({ editor }: { editor: BoardEditor }) {
  const { t } = useText('diagramEditor')
  // Shared by the four buttons. as const keeps 'sm' a literal, where a plain object would widen it
  // to string. The ! marks the padding as important in Tailwind.
  const look = { size: 'sm', wraps: true, className: 'px-1!' } as const
  // The upper two buttons go all the way to the front or back. The lower two share one function,
  // with 1 for a step forward and -1 for a step backward.
  return (
    <Group title={t('layer')}>
      <div className="grid grid-cols-2 gap-1.5">
        <Button
          {...look}
          icon={ArrowUpToLine}
          title={t('bringToFrontTooltip')}
          onClick={() => bringSelectionToFront(editor)}
        >
          {t('bringToFront')}
        </Button>
        <Button
          {...look}
          icon={ArrowDownToLine}
          title={t('sendToBackTooltip')}
          onClick={() => sendSelectionToBack(editor)}
        >
          {t('sendToBack')}
        </Button>
        <Button {...look} icon={ArrowUp} title={t('bringForwardTooltip')} onClick={() => moveSelectionLayer(editor, 1)}>
          {t('bringForward')}
        </Button>
        <Button
          {...look}
          icon={ArrowDown}
          title={t('sendBackwardTooltip')}
          onClick={() => moveSelectionLayer(editor, -1)}
        >
          {t('sendBackward')}
        </Button>
      </div>
    </Group>
  )
}
