/** What every call ends with; no call throws. */
export class ApiResponse<Data> {
  constructor(
    /** The server's code, or the HTTP status, or -1. */
    readonly code: number,
    readonly data: Data | null,
    readonly msg: string,
    /** No answer of now: the server didn't answer, and this is what it said before. */
    readonly isKept = false,
  ) {}

  get isSuccess(): boolean {
    return Math.trunc(this.code / 100) === 2
  }

  /** Otherwise nobody knows whether the call was carried out. */
  get isAnswered(): boolean {
    return this.code > 0 && Math.trunc(this.code / 100) !== 5
  }

  /** A success that brings something. */
  get hasData(): boolean {
    return (this.dataOnSuccess ?? null) !== null
  }

  /** The data of a success, else nothing. */
  get dataOnSuccess(): Data | null {
    return this.isSuccess ? this.data : null
  }
}
