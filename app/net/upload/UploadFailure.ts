/** An upload that ends with words for the person. */
export class UploadFailure extends Error {}
