import { getHeapStatistics } from 'node:v8'

/** Node ends a process that needs more than so many bytes: on a small machine half of its memory. */
const most = getHeapStatistics().heap_size_limit

/** Bytes for something that many may want at once: on a small machine no more than this part of what there is. */
export const memoryFor = (bytes: number, part: number): number => Math.min(bytes, part * most)
