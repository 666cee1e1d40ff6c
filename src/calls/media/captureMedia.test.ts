/*
 * Runs a video capture against faked devices and compares what was captured, or the kind its error
 * is sorted into.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { classifyCallStartError } from '../controller/startErrors.ts';
import { captureCallMedia } from './captureMedia.ts';

afterEach(() => vi.unstubAllGlobals());

/**
 * `failure` names the exception a request throws. When it gives false, the names of the wanted
 * media stand in for the stream.
 */
function deviceWith(kinds: string[], failure: (wanted: MediaStreamConstraints) => string | false = () => false) {
  return {
    enumerateDevices: async () => kinds.map((kind) => ({ kind })),
    async getUserMedia(wanted: MediaStreamConstraints) {
      const name = failure(wanted);
      if (name) throw new DOMException('', name);
      return Object.keys(wanted).join(' and ');
    },
  };
}

// In the first row only requests with video fail, so the retry gives 'audio'. A refusal fails both
// requests, and the second error is the one classified.
test.each([
  ['with a camera that is in use', deviceWith(['audioinput'], ({ video }) => !!video && 'NotReadableError'), 'audio'],
  ['in a browser that lists no devices', deviceWith([]), 'audio and video'],
  ['without a microphone', deviceWith(['videoinput']), 'no_mic'],
  ['on a page without HTTPS', undefined, 'no_mic'],
  ['when the user refuses', deviceWith(['audioinput'], () => 'NotAllowedError'), 'no_permission'],
])('a video call %s', async (_, mediaDevices, result) => {
  vi.stubGlobal('navigator', { mediaDevices });
  expect(await captureCallMedia('video').catch(classifyCallStartError)).toBe(result);
});
