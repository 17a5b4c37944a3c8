/** Asks how far the recognition of screenshots has come. */
export async function refreshOcrJobs(): Promise<void> {}
