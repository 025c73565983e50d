/*
 * Builds the bar above the board: saves, dark mode, inserting a picture, exports, the example and
 * clearing. Buttons act on the shared `editor`, while what they show comes from `panel` and
 * `saveCount`, so a change is seen here once the parent passes new values. In a narrow area the
 * exports, the example and clearing move into a menu; the other actions stay as buttons.
 */
import { Download, Image, Moon, Save, Sun, X } from 'lucide-react'
import { errorMessage } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'
import { useIsNarrow } from '@/ui/Area'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Count } from '@/ui/Count'
import { IconButton } from '@/ui/IconButton'
import { Menu } from '@/ui/Menu'
import { useFilePicker } from '@/ui/useFilePicker'
import { useText } from '@/ui/useText'
import { WorkBar } from '@/ui/WorkBar'
import { clearBoard } from '../editing/boardHistory'
import { insertPicture, pictureTarget } from '../editing/insertPicture'
import { loadRiskTreeExample } from '../editing/riskTreeExample'
import { toggleDarkMode } from '../editing/styles'
import { type BoardEditor, type PanelValues, show } from '../model/boardEditor'
import { exportBoardPdf, exportBoardPng } from '../saving/boardExport'

interface Props {
  editor: BoardEditor
  panel: PanelValues
  saveCount: number
}

export function TopBar({ editor, panel, saveCount }: Props) {
  const { t } = useText('diagramEditor')
  // Two sets of texts meet in this bar: `t` reads the keys under 'diagramEditor', `own` those
  // under 'sek.DiagramEditor'. A key looked up through the wrong one has another prefix.
  const { t: own } = useText('sek.DiagramEditor')
  const isNarrow = useIsNarrow()
  const { darkMode, isSavesOpen } = panel
  // `fileInput` has to be rendered along with the button, as `openPicker` works through it.
  const { fileInput, openPicker } = useFilePicker({
    accept: 'image/*',
    // Just the first file is used. The target is worked out when the file arrives, not when the
    // picker opens, so it fits the board as it is by then.
    onFiles: ([file]) => insertPicture(editor, file, pictureTarget(editor)),
  })
  // The PDF library is imported on demand and the file is built asynchronously, so a failure
  // arrives as a rejected promise. It is caught here once for both the menu item and the button,
  // and ends as a message instead of an unhandled rejection.
  const exportPdf = () =>
    exportBoardPdf(editor).catch((error: unknown) =>
      setAiToast({ type: 'error', message: own('bladEksportu', { error: errorMessage(error) }) }),
    )

  return (
    <WorkBar
      title={
        <>
          <span className="narrow:block narrow:text-sm narrow:leading-tight narrow:whitespace-normal">
            {t('title')}
          </span>{' '}
          <Badge className="narrow:hidden">KELVO</Badge>
        </>
      }
      actions={
        <>
          <Button
            icon={Save}
            compact
            pressed={isSavesOpen}
            title={t('templates')}
            onClick={() => show(editor, { isSavesOpen: !isSavesOpen })}
          >
            {t('templates')}
            <Count value={saveCount} />
          </Button>
          <IconButton
            label={own(darkMode ? 'jasnaTablica' : 'ciemnaTablica')}
            icon={darkMode ? Sun : Moon}
            onClick={() => toggleDarkMode(editor)}
          />
          {fileInput}
          <Button icon={Image} compact title={t('image')} onClick={openPicker}>
            {t('image')}
          </Button>
          {isNarrow ? (
            <Menu
              items={[
                { label: t('exportPng'), icon: Download, onSelect: () => exportBoardPng(editor) },
                { label: t('exportPdf'), icon: Download, onSelect: exportPdf },
                'divider',
                { label: t('example'), onSelect: () => loadRiskTreeExample(editor) },
                { label: t('clear'), icon: X, onSelect: () => clearBoard(editor) },
              ]}
            />
          ) : (
            <>
              <Button icon={Download} onClick={() => exportBoardPng(editor)}>
                {t('exportPng')}
              </Button>
              <Button icon={Download} onClick={exportPdf}>
                {t('exportPdf')}
              </Button>
              <Button onClick={() => loadRiskTreeExample(editor)}>{t('example')}</Button>
              <Button icon={X} onClick={() => clearBoard(editor)}>
                {t('clear')}
              </Button>
            </>
          )}
        </>
      }
    />
  )
}
