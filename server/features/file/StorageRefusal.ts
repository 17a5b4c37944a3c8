/** How the storage says no: by a status and a code that the app has words for. */
export class StorageRefusal extends Error {
  constructor(
    readonly status: 400 | 402 | 403 | 409,
    readonly errorCode: string,
  ) {
    super(errorCode)
  }
}
