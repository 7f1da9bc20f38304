import { MicrophonePermission } from './permission'
import { createMicrophoneRuntime } from './runtime'

/** Pages ask this one before they prepare a reading. */
export const microphonePermission = new MicrophonePermission(createMicrophoneRuntime().runtime)

/** A check of its own for one recording; `stillWanted` turns false when that recording is given up. */
export async function ensureMicrophoneOnce(stillWanted?: () => boolean): Promise<void> {
  const { runtime, dispose } = createMicrophoneRuntime(stillWanted)
  try {
    await new MicrophonePermission(runtime).ensure()
  }
  finally {
    dispose()
  }
}
