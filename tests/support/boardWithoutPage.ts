import { type BoardEditor, newEditorState, panelOf } from '@/diagrams/board/model/boardEditor'

export function boardWithoutPage(): BoardEditor {
  const state = newEditorState()
  const rect = { left: 0, top: 0, width: state.CW, height: state.CH }
  const canvas = { style: {}, getBoundingClientRect: () => rect, setPointerCapture() {} }
  return {
    ...{ state, panel: panelOf(state), panelListeners: new Set(), pictures: new Map(), textEdit: null },
    ...{ canvas: canvas as unknown as HTMLCanvasElement, redraw() {}, requestRedraw() {} },
  }
}
