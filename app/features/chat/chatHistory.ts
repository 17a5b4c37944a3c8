export async function clearAllChatHistory(): Promise<void> {}
