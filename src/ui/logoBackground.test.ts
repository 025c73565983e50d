import { expect, test } from 'vitest'
import { badajTloLogo, dobierzTloLogo, findContentBounds, kolorKrawedziTresci } from './logoBackground'

const side = 20
const clear = [0, 0, 0, 0]
const white = [255, 255, 255, 255]
const teal = [0, 128, 128, 255]

function picture(pixelAt: (x: number, y: number) => number[]): number[] {
  return Array.from({ length: side * side }, (_, place) => pixelAt(place % side, Math.floor(place / side))).flat()
}

const badgeOn = (ground: number[], color: number[]) =>
  picture((x, y) => (x >= 4 && x < 16 && y >= 5 && y < 15 ? color : ground))
const badgeBox = { x0: 4, y0: 5, x1: 16, y1: 15 }

test.each([
  ['barely visible', clear, [0, 0, 0, 40], undefined, badgeBox],
  ['too faint', clear, [0, 0, 0, 39], undefined, null],
  ['just off the ground', white, [206, 255, 255, 255], '#ffffff', badgeBox],
  ['too like the ground', white, [207, 255, 255, 255], '#ffffff', null],
  ['on an unknown ground', white, teal, undefined, { x0: 0, y0: 0, x1: side, y1: side }],
])('the bounds of a drawing that is %s', (_name, ground, color, background, box) => {
  expect(findContentBounds(badgeOn(ground, color), side, side, background)).toEqual(box)
})

test('only an edge of one colour gives a badge its colour', () => {
  expect(kolorKrawedziTresci(badgeOn(clear, teal), side, badgeBox)).toBe('#008080')
  expect(
    kolorKrawedziTresci(
      picture((x) => (x < 10 ? teal : white)),
      side,
      badgeBox,
    ),
  ).toBeUndefined()
})

test.each([
  ['on a solid ground', badgeOn(teal, white), { tlo: '#008080', ramka: true, dopasowane: true }],
  ['light on nothing', badgeOn(clear, white), { tlo: 'transparent', ramka: false, dopasowane: true }],
  ['dark on nothing', badgeOn(clear, teal), { tlo: '#ffffff', ramka: true, dopasowane: false }],
  ['with unlike corners', picture((x) => (x < 10 ? teal : white)), { tlo: '#ffffff', ramka: true, dopasowane: false }],
])('the tile of a logo %s', (_name, pixels, tile) => {
  expect(dobierzTloLogo(undefined, badajTloLogo(pixels, side, side))).toEqual(tile)
})
