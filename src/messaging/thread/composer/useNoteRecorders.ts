/*
 * Combines the voice and video recorders behind a single button. Both get the same tap handler and
 * error callback, and mode decides which one is enabled and handed out as current.
 */
import { useState } from 'react';
import { hapticSelection } from '../../../ui/motion/haptics.ts';
import { useHoldToTalkRecorder } from '../../../ui/voice/useHoldToTalkRecorder.ts';
import { useVideoNoteRecorder } from '../videoNote/useVideoNoteRecorder.ts';

interface NoteRecorderOptions {
  disabled: boolean;
  onNote: (note: { files: File[]; videoDurationSec?: number }) => Promise<void>;
  onError: (text: string) => void;
}

/** One button records voice notes and video notes; a tap switches between the two. */
export function useNoteRecorders({ disabled, onNote, onError }: NoteRecorderOptions) {
  const [mode, setMode] = useState<'audio' | 'video'>('audio');
  const onTap = () => {
    hapticSelection();
    setMode(mode === 'audio' ? 'video' : 'audio');
  };
  // Hooks can't be called conditionally, so both recorders exist on every render and the one
  // outside the current mode is disabled instead.
  const voice = useHoldToTalkRecorder({
    disabled: disabled || mode !== 'audio',
    onVoiceReady: (file) => onNote({ files: [file] }),
    onTap,
    onError,
  });
  // Its note also carries the duration, which a voice note leaves undefined.
  const video = useVideoNoteRecorder({
    disabled: disabled || mode !== 'video',
    onVideoReady: (file, videoDurationSec) => onNote({ files: [file], videoDurationSec }),
    onTap,
    onError,
  });
  return { mode, voice, video, current: mode === 'audio' ? voice : video };
}
