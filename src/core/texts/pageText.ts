// The text of PDF pages, from the pieces in which a PDF holds it. Browser and server read all documents through this.

export interface PdfItem {
  str: string
  hasEOL?: boolean
  width?: number
  /** The size of its letters. */
  height?: number
  /** Its last two numbers say where it stands: from the left, and from the bottom of the page. */
  transform?: number[]
}

/** A line, or one table cell of it. */
interface Piece {
  text: string
  size: number
  left: number
  height: number | null
  beginsLine: boolean
}

const sameLinePoints = 2
/** Two cells, or columns, stand further apart than words: by this many letter heights. */
const cellGap = 2

/** An item that stands higher or lower than the one before begins a line. */
function piecesOf(items: readonly PdfItem[]): Piece[] {
  const pieces: Piece[] = []
  let end = 0
  let isEnded = true
  for (const { str, hasEOL, width = 0, height: size = 0, transform } of items) {
    const [left, height] = transform ? [transform[4], Math.round(transform[5])] : [0, null]
    const last = pieces.at(-1)
    const isMoved = height !== null && last?.height != null && Math.abs(height - last.height) > sameLinePoints
    const beginsLine = !last || isEnded || isMoved
    const isCell = !!str.trim() && !!last?.text.trim() && size > 0 && left - end > cellGap * size
    if (beginsLine || isCell) pieces.push({ text: '', size: 0, left, height, beginsLine })
    const piece = pieces.at(-1)!
    piece.text += str
    piece.height = height ?? piece.height
    if (str.trim()) {
      piece.size ||= size
      end = left + width
    }
    isEnded = !!hasEOL
  }
  return pieces
}

/** With the page's own line ends. */
export function textInLines(items: readonly PdfItem[]): string {
  return piecesOf(items)
    .map(({ text, beginsLine }, index) => (index > 0 && beginsLine ? `\n${text}` : text))
    .join('')
}

const hyphenAtEnd = /(?<=\p{L}{2})[-\u00AD\u2010\u2011]\s*$/u
/** Footnotes, page numbers and headings may stand between the two parts of a word. */
const mostBetween = 40

/**
 * The text of each page, on one line. A word that was parted at a line's end is whole, on the page on which it begins,
 * also where it goes on in the next column or on the next page.
 */
export function textsOfPages(pages: readonly (readonly PdfItem[])[]): string[] {
  const byPage = pages.map(piecesOf)
  const pieces = byPage.flat().filter(({ text }) => text.trim())
  pieces.forEach((piece, index) => {
    let following = pieces.slice(index + 1, index + 1 + mostBetween)
    while (hyphenAtEnd.test(piece.text)) {
      const rest = restOfWord(piece, following)
      if (!rest) break
      const [, word, others] = /^\s*(\S+)(.*)$/s.exec(rest.text)!
      piece.text = piece.text.replace(hyphenAtEnd, '') + word
      rest.text = others
      following = following.slice(following.indexOf(rest) + 1)
    }
  })
  return byPage.map((page) =>
    page
      .map(({ text }) => text)
      .join(' ')
      .replaceAll('\u00AD', '')
      .replace(/\s+/g, ' ')
      .trim(),
  )
}

const shortestPage = 20

/** Without those that hold no text, or no more than a page number. */
export function pagesWithText(pages: readonly (readonly PdfItem[])[]): { pageNumber: number; content: string }[] {
  return textsOfPages(pages)
    .map((content, index) => ({ pageNumber: index + 1, content }))
    .filter(({ content }) => content.length > shortestPage)
}

/** Right below it, as in a table's cell; else the next text in letters of its size. */
function restOfWord(parted: Piece, following: readonly Piece[]): Piece | undefined {
  const start = /\p{Lu}\S?\s*$/u.test(parted.text) ? /^\s*\p{Lu}{2}/u : /^\s*\p{Ll}{2}/u
  const fitting = following.filter(({ text, size }) => start.test(text) && Math.abs(size - parted.size) < 0.5)
  const isBelow = ({ left, height }: Piece) => {
    const drop = (parted.height ?? 0) - (height ?? 0)
    return Math.abs(left - parted.left) < 3 && drop > 0 && drop < 2 * parted.size
  }
  return fitting.find(isBelow) ?? fitting[0]
}
