/*
 * Shows the settings of a selected connector and writes each change back through
 * setConnectorStyle. The values shown come from panel, and each change passes just the field it
 * concerns. The routing decides the last group: a step gets a button that flips its direction, the
 * other ways get a curvature.
 */
import { ArrowLeftRight, Minus, Plus } from 'lucide-react'
import type { LineHead } from '@/core/records/diagrams'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import { setConnectorStyle } from '../editing/styles'
import type { BoardEditor, PanelValues } from '../model/boardEditor'
import { lineHeads, routings } from '../model/presets'
import { Group } from './Group'

const curvatureStep = 30

/** The way, the ends and the bend of the selected connector. */
export function ConnectorPanel({ editor, panel }: { editor: BoardEditor; panel: PanelValues }) {
  const { t } = useText('diagramEditor')
  // The routings carry full keys, which t would look up under its own prefix.
  const { t: full } = useText()
  const { selectedType, routing, curvature, stepDir } = panel
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // each render.
  if (selectedType !== 'arrow' && selectedType !== 'l') return null

  // The name serves twice, to read the current head from panel and as the key of the change, so
  // one function draws both ends.
  const heads = (title: string, name: 'startHead' | 'endHead') => (
    <Group title={title}>
      <Segments<LineHead>
        label={title}
        block
        options={lineHeads}
        value={panel[name]}
        onChange={(head) => setConnectorStyle(editor, { [name]: head })}
      />
    </Group>
  )
  // Counts on from the value shown, and the sign chooses the side: from 0, one press of minus
  // gives -30. No limit is applied here.
  const bend = (by: number) => setConnectorStyle(editor, { curvature: curvature + by })

  return (
    <>
      <Group title={t('lineType')}>
        <Segments
          label={t('lineType')}
          block
          options={routings.map(({ value, label, labelKey }) => ({ value, label, hint: full(labelKey) }))}
          value={routing}
          onChange={(way) => setConnectorStyle(editor, { routing: way })}
        />
      </Group>
      {heads(t('headStart'), 'startHead')}
      {heads(t('headEnd'), 'endHead')}
      {routing === 'step' ? (
        <Group title={t('stepLabel')}>
          <Button
            size="sm"
            block
            icon={ArrowLeftRight}
            onClick={() => setConnectorStyle(editor, { stepDir: stepDir === 'h' ? 'v' : 'h' })}
          >
            {t('flipDirection')}
          </Button>
          <p className="caption">{t('stepHint')}</p>
        </Group>
      ) : (
        <Group title={t('curvature')}>
          <div className="flex items-center justify-between">
            <IconButton label="−" icon={Minus} size="sm" variant="secondary" onClick={() => bend(-curvatureStep)} />
            <span className="num text-sm">{curvature}</span>
            <IconButton label="+" icon={Plus} size="sm" variant="secondary" onClick={() => bend(curvatureStep)} />
          </div>
          <p className="caption">{t('curvatureHint')}</p>
        </Group>
      )}
    </>
  )
}
