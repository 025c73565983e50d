// Stored files lie in PostgreSQL in pieces, so that several servers see the same and one backup holds all.
import { randomBytes } from 'node:crypto'
import type { Pool } from 'pg'
import { changeSchema } from '../database/schema'
import { typeOfBytes } from './typeOfBytes'

export interface StoredFile {
  path: string
  /** Unguessable. Whoever has it may fetch the file, until the file is deleted or replaced. */
  key: string
  /** Found from the bytes, never taken from the uploader. */
  type: string
  size: number
  uploaderUid: string | null
  storedAt: Date
}

export interface FileStore {
  /** Replaces what lies under that path. */
  save(path: string, bytes: Buffer, uploaderUid?: string): Promise<StoredFile>
  find(path: string): Promise<StoredFile | null>
  findByKey(key: string): Promise<StoredFile | null>
  /** Those whose path begins so. */
  list(prefix: string): Promise<StoredFile[]>
  /** The bytes from `start` to `end`, both included. */
  read(file: StoredFile, start?: number, end?: number): AsyncGenerator<Buffer>
  /** A file that is already gone counts as deleted. */
  delete(path: string): Promise<void>
  /** Deletes those whose path begins so; with `before`, only those stored earlier. */
  deleteAll(prefix: string, before?: Date): Promise<void>
}

const pieceSize = 1024 * 1024

const schema = `
  create table if not exists stored_files (
    key text primary key,
    path text collate "C" not null unique,
    type text not null,
    size int not null,
    uploader_uid text,
    stored_at timestamptz not null default now()
  );
  create table if not exists stored_file_pieces (
    key text references stored_files on delete cascade,
    number int,
    bytes bytea not null,
    primary key (key, number)
  )`

export async function openFileStore(pool: Pool): Promise<FileStore> {
  await changeSchema(pool, schema)

  async function select(condition: string, value: string): Promise<StoredFile[]> {
    const columns = 'path, key, type, size, uploader_uid as "uploaderUid", stored_at as "storedAt"'
    return (await pool.query(`select ${columns} from stored_files where ${condition}`, [value])).rows
  }

  return {
    async save(path, bytes, uploaderUid) {
      const key = randomBytes(24).toString('base64url')
      const file = {
        path,
        key,
        type: typeOfBytes(bytes),
        size: bytes.length,
        uploaderUid: uploaderUid ?? null,
        storedAt: new Date(),
      }
      await insertFile(pool, file, bytes)
      return file
    },
    find: async (path) => (await select('path = $1', path))[0] ?? null,
    findByKey: async (key) => (await select('key = $1', key))[0] ?? null,
    list: (prefix) => select('starts_with(path, $1)', prefix),
    async *read(file, start = 0, end = file.size - 1) {
      for (let number = Math.floor(start / pieceSize); number * pieceSize <= end; number++) {
        const { rows } = await pool.query('select bytes from stored_file_pieces where key = $1 and number = $2', [
          file.key,
          number,
        ])
        if (rows.length === 0) throw new Error('The file was deleted while it was being read.')
        const offset = number * pieceSize
        yield rows[0].bytes.subarray(Math.max(start - offset, 0), end - offset + 1)
      }
    },
    async delete(path) {
      await pool.query('delete from stored_files where path = $1', [path])
    },
    async deleteAll(prefix, before) {
      await pool.query('delete from stored_files where starts_with(path, $1) and stored_at < $2', [
        prefix,
        before ?? 'infinity',
      ])
    },
  }
}

async function insertFile(pool: Pool, file: StoredFile, bytes: Buffer): Promise<void> {
  const client = await pool.connect()
  try {
    await client.query('begin')
    await client.query('delete from stored_files where path = $1', [file.path])
    await client.query('insert into stored_files values ($1, $2, $3, $4, $5)', [
      file.key,
      file.path,
      file.type,
      file.size,
      file.uploaderUid,
    ])
    for (let number = 0; number * pieceSize < bytes.length; number++) {
      const piece = bytes.subarray(number * pieceSize, (number + 1) * pieceSize)
      await client.query('insert into stored_file_pieces values ($1, $2, $3)', [file.key, number, piece])
    }
    await client.query('commit')
    client.release()
  } catch (error) {
    client.release(true)
    throw error
  }
}
