/** A call that the server understands and refuses. The message is shown to the person as it stands. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 400,
  ) {
    super(message)
  }
}

/** The app signs out on this code and on no other. */
export const signedInElsewhere = 1005
