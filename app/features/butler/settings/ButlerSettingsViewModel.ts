import type { ButlerCharacter, ButlerInfo } from '../../../../shared/records/butler'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { butlerService } from '../ButlerService'
import { showButlerCharacterDialog } from './ButlerCharacterDialog'
import { currentButlerCharacter } from './charactersOf'
import { saveButlerProfile } from './saveButlerProfile'

/** What the butler is called, and what it calls the two. */
export interface ButlerNames {
  keeper_name: string
  self_nickname: string
  ta_nickname: string
}
const nobody: ButlerNames = { keeper_name: '', self_nickname: '', ta_nickname: '' }

/** Names and personality of a butler. */
export class ButlerSettingsViewModel extends BaseViewModel {
  readonly names = new Observable(nobody)
  readonly selectedCharacter = new Observable<ButlerCharacter | null>(null)
  /** As the server has them. */
  private savedNames = nobody
  /** What was chosen in the panel, by id, with its description. */
  private readonly confirmed = new Map<number, ButlerCharacter>()

  /** @param initialCharId whose settings are asked for */
  constructor(readonly initialCharId: number | null = null) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.names, this.selectedCharacter])
    const follow = () => this.followButler(butlerService().currentButlerInfo)
    this.keep(butlerService().butlerStateStream.subscribe(follow))
    follow()
    void butlerService().fetchButlerState()
  }

  override get isHalfFilled(): boolean {
    const { names, savedNames, confirmed } = this
    const typed = Object.keys(nobody) as (keyof ButlerNames)[]
    return confirmed.size > 0 || typed.some((name) => names.value[name] !== savedNames[name])
  }

  /** The mascot isn't asked what it wants to be called. */
  get hasVirtualPartner(): boolean {
    return userService().isPartnerVirtual()
  }

  get characterTitle(): string {
    return this.hasVirtualPartner ? '人设和性格' : '小管家的人设和性格'
  }

  get isComplete(): boolean {
    return Object.values(this.names.value).every((name) => name.replaceAll(' ', '') !== '')
  }

  rename(name: keyof ButlerNames, text: string): void {
    this.names.value = { ...this.names.value, [name]: text }
  }

  chooseCharacter(): void {
    const { characters } = this
    if (characters.length === 0) {
      showToast('加载失败')
      return
    }
    const selected = this.selectedCharacter.valueOrNull
    showButlerCharacterDialog({
      title: this.characterTitle,
      characters,
      selectedId: selected?.character_id ?? 0,
      onConfirm: (character) => {
        this.confirmed.set(character.character_id, character)
        this.selectedCharacter.value = character
      },
    })
  }

  async saveButlerSettings(): Promise<void> {
    if (!this.isComplete) return showToast('请完善小管家的信息噢')
    const profile = {
      names: this.names.value,
      character: this.selectedCharacter.valueOrNull,
      edited: [...this.confirmed.values()],
    }
    if (!(await whileLoading(() => saveButlerProfile(profile)))) return
    showToast('保存成功')
    appRouter().popPageOf(this)
  }

  private get characters(): ButlerCharacter[] {
    const selected = this.selectedCharacter.valueOrNull
    return (butlerService().currentButlerInfo?.character_list ?? []).map((character) => {
      const { character_id } = character
      return (
        this.confirmed.get(character_id) ?? (character_id === selected?.character_id ? selected : character)
      )
    })
  }

  /** The partner may change them too, at any moment: what was typed here stays, and the rest follows. */
  private followButler(butler: ButlerInfo | null): void {
    if (!butler) return
    const follow = (name: keyof ButlerNames) =>
      this.names.value[name] === this.savedNames[name] ? butler[name] : this.names.value[name]
    this.names.value = {
      keeper_name: follow('keeper_name'),
      self_nickname: follow('self_nickname'),
      ta_nickname: follow('ta_nickname'),
    }
    this.savedNames = butler
    if (this.confirmed.size === 0) this.selectedCharacter.value = currentButlerCharacter(butler)
  }
}
