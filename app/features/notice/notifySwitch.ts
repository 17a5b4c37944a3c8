export async function syncNotifySwitchOnHome(): Promise<void> {}
