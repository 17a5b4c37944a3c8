export function resetButlerState(): void {}
