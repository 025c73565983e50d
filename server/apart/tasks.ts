/*
 * Gathers what may run in a thread of its own: `runApart` picks a function by its key and takes
 * its types from here.
 */
import { candidateFileFault } from '../files/candidateFiles'
import { pdfRunsCode } from '../files/pdfRunsCode'
import { wordText } from '../files/wordText'
import { readPdfPages } from '../jobs/termsIndexer/readPdfPages'
import { findEditions } from '../jobs/termsMonitor/findPdfs'
import { writePdf } from '../needs/writePdf'

export const tasks = { candidateFileFault, pdfRunsCode, wordText, readPdfPages, findEditions, writePdf }

export type Tasks = typeof tasks
