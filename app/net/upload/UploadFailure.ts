/** An upload that ends with words for the person. */
export class UploadFailure extends Error {
  override readonly name = 'UploadFailure'
}
