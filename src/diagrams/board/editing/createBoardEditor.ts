/*
 * Makes an empty editor and gives it two ways to draw: requestRedraw gathers calls into one
 * animation frame and reuses still layers, while redraw draws at once and drops them.
 */
import { renderBoard } from '../drawing/renderBoard'
import type { StillLayers } from '../drawing/stillLayers'
import { type BoardEditor, newEditorState, panelOf } from '../model/boardEditor'

/** An empty board. Its canvas is put into the page by the screen. */
export function createBoardEditor(): BoardEditor {
  const state = newEditorState()
  const canvas = document.createElement('canvas')
  let layers: StillLayers = { key: '', runs: null }
  let frame = 0

  function draw() {
    // Cleared before drawing, or a fading laser could not ask for its next frame.
    frame = 0
    if (renderBoard(editor, layers)) editor.requestRedraw()
  }

  const editor: BoardEditor = {
    state,
    canvas,
    panel: panelOf(state),
    panelListeners: new Set(),
    pictures: new Map(),
    textEdit: null,
    requestRedraw() {
      frame ||= requestAnimationFrame(draw)
    },
    redraw() {
      // The key does not cover every change to an element, so old pictures could show outdated
      // ones.
      layers = { key: '', runs: null }
      if (renderBoard(editor, null)) editor.requestRedraw()
    },
  }
  return editor
}
