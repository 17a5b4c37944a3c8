export function clearJournalDraft(): void {}
