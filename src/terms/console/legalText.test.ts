import { expect, test } from 'vitest'
import { extractKeywords } from '@/core/terms/termsWords'
import { splitIntoArticles } from './legalText'

test('a legal text falls into its articles, without the preamble', () => {
  const text = 'Tytuł\nArt. 805. § 1. Zgodnie z art. 6. ustawy.\n Art.22a. Drugi.\nArt. 22¹. Trzeci. '
  expect(splitIntoArticles(text).map(({ chunkId, articleLabel, text: own }) => [chunkId, articleLabel, own])).toEqual([
    ['art-805', 'Art. 805', 'Art. 805. § 1. Zgodnie z art. 6. ustawy.'],
    ['art-22a', 'Art. 22a', 'Art.22a. Drugi.'],
    ['art-22¹', 'Art. 22¹', 'Art. 22¹. Trzeci.'],
  ])
  const official =
    'ROZDZIAŁ I\nArtykuł 1\nPrzedmiot i cele\n1. Zgodnie z art. 6.\nArtykuł 9 ust. 2 stosuje się.\n  Artykuł 2\nZakres'
  expect(splitIntoArticles(official).map(({ articleLabel, text: own }) => [articleLabel, own])).toEqual([
    ['Art. 1', 'Artykuł 1\nPrzedmiot i cele\n1. Zgodnie z art. 6.\nArtykuł 9 ust. 2 stosuje się.'],
    ['Art. 2', 'Artykuł 2\nZakres'],
  ])
  expect(splitIntoArticles('Wstęp\nRekomendacja 1\nZarząd\nRekomendacja 2\nRada')).toMatchObject([
    { articleLabel: 'Rekomendacja 1', chunkId: 'art-1', text: 'Rekomendacja 1\nZarząd' },
    { articleLabel: 'Rekomendacja 2', chunkId: 'art-2' },
  ])
  expect(splitIntoArticles('Ustawa bez artykułów')).toEqual([])
  expect(extractKeywords('Składka nie jest składką, gdy § 12 i 805')).toEqual(['skladka', '805'])
})
