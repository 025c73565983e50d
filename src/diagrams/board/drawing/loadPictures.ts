import type { BoardEditor } from '../model/boardEditor'

/** Decodes the pictures of the board that are not there yet, and draws it again with each. */
export function loadPictures(editor: BoardEditor): void {
  const { state, pictures } = editor
  for (const { src, image } of state.els) {
    const address = src ?? image
    if (!address?.startsWith('data:image/') || pictures.has(address)) continue
    const picture = Object.assign(new Image(), { src: address })
    picture.decode().then(
      () => {
        pictures.set(address, picture)
        editor.redraw()
      },
      (error: unknown) => console.error('[DiagramEditor] obraz:', error),
    )
  }
}
