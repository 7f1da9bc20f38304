export { keepMicrophoneOpen, openMicrophone } from './microphone'
export { type PlatformRecording, type RecordingOutcome, startRecording } from './recording'
