/** Loads the account that new bills are charged to unless another is chosen. */
export async function loadLatestAsset(): Promise<void> {}
