import { UndoBar } from '../dialogs/UndoBar'
import { undoLastAction } from '../handlers/undo'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Undo({ root }: BinderProps) {
  const { pendingUndo, setPendingUndo } = root
  const actions = useActions(root, { undoLastAction })
  return (
    pendingUndo && <UndoBar action={pendingUndo} onUndo={actions.undoLastAction} onClose={() => setPendingUndo(null)} />
  )
}
