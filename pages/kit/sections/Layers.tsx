/*
 * Opens each kind of layer from a row of triggers: dialog, drawer, menu, popover, tooltip and
 * confirmation. Two independent state values decide what is open, one for the dialog or drawer and
 * one for the question. That lets a question appear on top of an open dialog and be answered
 * without closing it. The popover's checkboxes work on a third value, the list of chosen statuses.
 */
import { Archive, Database, Download, ListFilter, Upload } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Checkbox } from '@/ui/Checkbox'
import { ConfirmModal } from '@/ui/ConfirmModal'
import { Dialog } from '@/ui/Dialog'
import { Drawer } from '@/ui/Drawer'
import { Fact } from '@/ui/Fact'
import { Menu } from '@/ui/Menu'
import { toggled } from '@/ui/option'
import { Popover } from '@/ui/Popover'
import { Tooltip } from '@/ui/Tooltip'
import { MeetingFields } from '../MeetingFields'
import { Row } from '../Row'
import { pretendToWork } from '../samples'

export default function Layers() {
  // One value for both layers, so the dialog and the drawer can't be open together. Opening one
  // replaces the other, and null closes whichever is up.
  const [layer, setLayer] = useState<'dialog' | 'drawer' | null>(null)
  // Kept apart from layer on purpose of stacking: the dialog's footer button sets 'removal' while
  // layer stays 'dialog'. The menu's archive entry asks the same question with no dialog behind
  // it.
  const [question, setQuestion] = useState<'clash' | 'removal' | null>(null)
  // Holds labels, not indexes, and has to use the same spelling as the list in the popover, since
  // each checkbox looks itself up with includes.
  const [statuses, setStatuses] = useState(['Nowy'])
  const close = () => setLayer(null)
  // Confirming, choosing the alternative and cancelling all end here. The answer just closes the
  // question; no sample data is changed.
  const answer = () => setQuestion(null)

  // The dialog and the drawer are mounted only while open, so anything typed into MeetingFields is
  // dropped on closing and the next opening starts fresh. The two ConfirmModals stay mounted and
  // are switched by isOpen; as both compare the same question value, at most one is open.
  // Submitting hands the Dialog a promise that settles after the 1.2 second delay, and close runs
  // at that moment, not at the click.
  return (
    <Card>
      <Row>
        <Button onClick={() => setLayer('dialog')}>Dialog</Button>
        <Button onClick={() => setLayer('drawer')}>Drawer</Button>
        <Button onClick={() => setQuestion('clash')}>Question</Button>
        <Menu
          align="start"
          trigger={<Button icon={Database}>Menu</Button>}
          items={[
            { label: 'Import CSV', icon: Upload, onSelect: () => setLayer('dialog') },
            { label: 'Eksportuj', icon: Download, disabled: true, onSelect: close },
            'divider',
            { label: 'Archiwizuj (3)', icon: Archive, danger: true, onSelect: () => setQuestion('removal') },
          ]}
        />
        <Popover title="Statusy" trigger={<Button icon={ListFilter}>Popover</Button>}>
          <div className="grid @2xl/area:gap-2">
            {['Nowy', 'Kontakt', 'Umówiony'].map((status) => (
              <Checkbox
                key={status}
                label={status}
                checked={statuses.includes(status)}
                onChange={() => setStatuses(toggled(statuses, status))}
              />
            ))}
          </div>
        </Popover>
        <Tooltip text="Zatrzymaj dyktowanie">
          <Button variant="ghost">Tooltip</Button>
        </Tooltip>
      </Row>
      {layer === 'dialog' && (
        <Dialog
          title="Zaplanuj spotkanie"
          onClose={close}
          onSubmit={() => pretendToWork().then(close)}
          submitLabel="Zapisz termin"
          footerStart={
            <Button size="lg" variant="danger-quiet" onClick={() => setQuestion('removal')}>
              Usuń termin
            </Button>
          }
        >
          <MeetingFields />
        </Dialog>
      )}
      {layer === 'drawer' && (
        <Drawer title="Paulina Wilczek" subtitle="właścicielka kwiaciarni, 3 auta dostawcze" onClose={close}>
          <Fact label="Telefon">604 771 358</Fact>
        </Drawer>
      )}
      <ConfirmModal
        isOpen={question === 'removal'}
        type="danger"
        message={'Usunąć 3 klientów na stałe?\nZnikną też ich dokumenty i historia.'}
        confirmLabel="Tak, potwierdzam"
        onConfirm={answer}
        onCancel={answer}
      />
      <ConfirmModal
        isOpen={question === 'clash'}
        message="Kolizja terminów: o 16:00 masz już spotkanie."
        confirmLabel="Zamień istniejący"
        alternativeLabel="Dodaj jako drugi"
        onConfirm={answer}
        onAlternative={answer}
        onCancel={answer}
      />
    </Card>
  )
}
