export function resetReportAnalysisState(): void {}
