// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { voice } from '../voice/state';
import { cancelRecording, startRecording } from './recording';
import { talk } from './state';

/** What happens while the room hears that the live microphone is closed. */
let meanwhile = () => {};
// meanwhile is looked up at each call, so a test can put its own function there after the mock is
// in place.
vi.mock('../voice/microphone', () => ({ muteMicrophone: async () => meanwhile() }));

let recorder: Recorder;
/**
 * Stands in for the browser's recorder and keeps the newest instance in reach of the tests. Its
 * stop event comes at once, within stop(), whereas a browser sends it later.
 */
class Recorder extends EventTarget {
  static isTypeSupported = () => true;
  state = 'inactive';
  constructor(readonly stream: MediaStream) {
    super();
    recorder = this;
  }
  start() {
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
    this.dispatchEvent(new Event('stop'));
  }
}

const getUserMedia = vi.fn(async () => ({ getTracks: () => [], getAudioTracks: () => [] }));

beforeEach(() => {
  vi.stubGlobal('MediaRecorder', Recorder);
  vi.stubGlobal('isSecureContext', true);
  // Configurable, because this runs before each test and a fixed property could not be defined a
  // second time.
  Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia }, configurable: true });
  getUserMedia.mockClear();
});

it('gives the place back to the text when the recorder fails', async () => {
  await startRecording();
  expect(talk.recording).toBe('running');
  // Follows the order in a browser: the recorder is inactive first, then come error and stop. The
  // late stop must not bring the cancelled recording back.
  recorder.state = 'inactive';
  recorder.dispatchEvent(new Event('error'));
  recorder.dispatchEvent(new Event('stop'));
  expect(talk.recording).toBeUndefined();
});

it('opens no microphone for a conversation that was closed meanwhile', async () => {
  // Only an open live microphone leads startRecording through muteMicrophone, where meanwhile
  // runs.
  voice.isMuted = false;
  meanwhile = () => {
    voice.mediaEpoch++;
    cancelRecording();
  };
  await expect(startRecording()).rejects.toThrow('Demande de micro annulée.');
  expect(getUserMedia).not.toHaveBeenCalled();
  expect(talk.recording).toBeUndefined();
});
