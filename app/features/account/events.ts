import type { UserProfileModel } from '../../../shared/records/user'

export class MatchStateEvent {
  constructor(
    readonly matched: boolean,
    /** The mascot was bound from the matching page or the mine tab. */
    readonly byMascot = false,
  ) {}
}

/** Somebody new has signed up. The message centre waits for it; nobody sends it yet. */
export class RegisterSuccessEvent {}

/** Profile or partner changed. */
export class UserInfoChangedEvent {}

/** The server's copy of the profile has come. */
export class UserProfileRefreshedEvent {
  constructor(readonly profile: UserProfileModel | null) {}
}
