// The documents as the signed-in person sees them. How it works: docs/client-database.md.
export {
  allOf,
  anyOf,
  arrayRemove,
  arrayUnion,
  documentIdIn,
  increment,
  limitTo,
  orderBy,
  removeField,
  serverTime,
  where,
} from '@/core/database/documents'
export {
  clearDatabaseCache,
  countUnsent,
  createDatabase,
  type Database,
  db,
  isOffline,
  onConnectionChange,
  onLateArrival,
  onLateRefusal,
  onRestore,
  setDatabaseAccount,
} from './Database'
export { listenDocument, listenList } from './listening'
export { newDocumentId } from './newDocumentId'
export { countDocuments, readDocument, readList, readLongList, readServerList } from './reading'
export { runTransaction } from './runTransaction'
export type {
  DatabaseOptions,
  DocumentDelivery,
  LateArrival,
  LateRefusal,
  ListDelivery,
  RecordChange,
  Stop,
} from './types'
export { addDocument, deleteDocument, runBatch, setDocument, updateDocument } from './writing'
