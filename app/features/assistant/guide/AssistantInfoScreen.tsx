import { PrimaryButton } from '../../../ui/buttons'
import { ProfileFields } from '../../account/ProfileFields'
import type { AssistantInfoViewModel } from './AssistantInfoViewModel'
import { GuideScreenFrame } from './GuideScreenFrame'

export function AssistantInfoScreen({ viewModel }: { viewModel: AssistantInfoViewModel }) {
  const next = <PrimaryButton onTap={() => void viewModel.onGuideInfoNext()}>下一步</PrimaryButton>
  return (
    <GuideScreenFrame viewModel={viewModel} text={'最后的最后，\n完善一下你的信息吧～'} bottom={next}>
      <ProfileFields form={viewModel.form} avatarSize={68} />
    </GuideScreenFrame>
  )
}
