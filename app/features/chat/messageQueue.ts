/** Follows what concerns the pair, or ends that. Nothing for the pair 0. */
export function setPairTopicSubscription(_pairId: number, _subscribe: boolean): void {}

export async function loginMQ(_userId: number, _token: string): Promise<void> {}

/** Tells the former partner's phone that the partnership has ended. */
export function sendUnbindNotice(_partnerId: number): void {}
