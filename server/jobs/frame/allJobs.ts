import { basename } from 'node:path'
import type { Follower } from '../../database/contract'
import type { Job } from './job'

const files = import.meta.glob<Job>(['../*.ts', '!**/*.test.ts'], { eager: true, import: 'default' })

/** By the name of their file. What a job needs beside itself lies in a folder of its name. */
export const allJobs: Record<string, Job> = Object.fromEntries(
  Object.entries(files).map(([file, job]) => [basename(file, '.ts'), job]),
)

export const allFollowers = Object.values(allJobs).flatMap((job) => job.followers ?? []) as Follower[]
