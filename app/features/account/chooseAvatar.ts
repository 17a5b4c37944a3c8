import { uploadAvatarImage } from '../../ui/photos/uploadAvatarImage'
import { showToast } from '../../ui/toast'

/** The address of a new avatar. Nothing when the person went back, or was told why there is none. */
export async function chooseAvatar(): Promise<string | null> {
  const result = await uploadAvatarImage()
  if (result?.error) showToast(result.error)
  return result?.url ?? null
}
