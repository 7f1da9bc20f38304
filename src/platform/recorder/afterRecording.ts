let isRecording = false
let waiting: (() => void)[] = []

/** Somebody records, or is about to, until this is called with false. */
export function noteRecording(isOn: boolean): void {
  isRecording = isOn
  if (isOn) return
  const due = waiting
  waiting = []
  for (const act of due) act()
}

/** For what would lie over the text that is being read, and can wait. */
export function afterRecording(act: () => void): void {
  if (isRecording) waiting.push(act)
  else act()
}
