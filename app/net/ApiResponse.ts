/** What every call ends with; no call throws. */
export class ApiResponse<Data> {
  constructor(
    /** The server's code, or the HTTP status, or -1. */
    readonly code: number,
    readonly data: Data | null,
    readonly msg: string,
  ) {}

  get isSuccess(): boolean {
    return Math.trunc(this.code / 100) === 2
  }

  /** The data of a success, else nothing. */
  get dataOnSuccess(): Data | null {
    return this.isSuccess ? this.data : null
  }
}
