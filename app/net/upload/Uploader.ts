import { getLogger } from '../../core/log'
import type { CosCredentials } from './cosCredentials'

export interface UploaderConfig {
  /** The first part of every key. */
  biz: string
  bucket: string
  region: string
  /** Where everyone reads the files: scheme and host of every address. */
  accessBase: string
  uploadHost: string
  /** "0" when nobody is signed in. */
  userId(): string
  credentials(): Promise<CosCredentials>
  /** Of the storage kit. Nothing here reads them. */
  switches?: { first: boolean; second: boolean }
}

export interface UploadedObject {
  accessUrl: string
  eTag: string
}

/** How a transfer ends: stored, or refused by the phone, by the storage, or by both. */
export interface TransferResult {
  stored?: UploadedObject
  clientError?: { code: number; message: string }
  serviceError?: { status: number; errorCode: string | null; requestId?: string; message?: string }
}

/** Brings one file into the storage, with the words that this kind of phone uses for a failure. */
export interface Uploader {
  /** Once, before the first transfer. */
  setUp(config: UploaderConfig): Promise<void>
  transfer(config: UploaderConfig, key: string, file: File): Promise<TransferResult>
  texts: { notStarted: string; failed: string; refused: string }
}

/** The storage kit's settings, both lists in its own order. */
export function storageSettings({ region, uploadHost }: UploaderConfig) {
  const service = new Array(15).fill(null)
  Object.assign(service, { 0: region, 3: true, 4: uploadHost, 7: false, 11: true })
  return { service, transfer: [false, false, 10 * 1024 * 1024, 1024 * 1024] }
}

const log = getLogger('mx_file_uploader')

export const logState = (state: unknown) => log.info(`状态更新: ${state}`)
export const logProgress = (done: unknown, total: unknown) => log.info(`上传进度: ${done}/${total}`)
