export interface PlaybackOptions {
  /** The remote voice; it may come late and change. */
  getTrack: () => MediaStreamTrack | undefined;
  /** Whether the player wants to hear it now. */
  enabled: () => boolean;
  /** Browsers play nothing before the player has touched the page. */
  onBlocked: (blocked: boolean) => void;
  makeStream?: (track: MediaStreamTrack) => MediaStream;
}

export interface VoicePlayback {
  /** Resolves whether the voice plays. `rebind` attaches the track anew, as a changed loudspeaker needs. */
  resume(rebind?: boolean): Promise<boolean>;
  /** Notices a voice that has stopped without a word. */
  check(): void;
  dispose(): void;
}

const RETRY_PAUSE = 180;
const BURST = 6000;
const MOST_RETRIES = 3;

/** Keeps one remote voice playing through pauses of the system, new devices and stalls. */
export function createVoicePlayback(
  audio: HTMLAudioElement,
  { getTrack, enabled, onBlocked, makeStream = (track) => new MediaStream([track]) }: PlaybackOptions,
): VoicePlayback {
  let disposed = false;
  let stream: MediaStream | undefined;
  let attempt: Promise<boolean> | undefined;
  /** Counts what was attached: an attempt for an earlier stream says nothing any more. */
  let generation = 0;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let burstStart = -Infinity;
  let retries = 0;
  let watched: MediaStreamTrack | undefined;

  const allowed = () => !disposed && enabled();

  const play = async (mine: number): Promise<boolean> => {
    const counts = () => mine === generation && allowed();
    try {
      await audio.play();
      if (!counts()) return false;
      onBlocked(false);
      return true;
    } catch (error) {
      if (!counts()) return false;
      if ((error as Error).name === 'NotAllowedError') onBlocked(true);
      else scheduleRetry();
      return false;
    } finally {
      if (mine === generation) attempt = undefined;
    }
  };

  const resume = (rebind = false): Promise<boolean> => {
    if (!allowed()) return Promise.resolve(false);
    const track = getTrack();
    watch(track);
    if (!track || track.readyState === 'ended') return Promise.resolve(false);
    const held = stream?.getTracks() ?? [];
    if (rebind || !stream || audio.srcObject !== stream || held.length !== 1 || held[0] !== track) {
      generation++;
      attempt = undefined;
      stream = makeStream(track);
      audio.srcObject = stream;
    }
    attempt ??= play(generation);
    return attempt;
  };

  function scheduleRetry(): void {
    if (!allowed() || retry !== undefined) return;
    if (Date.now() - burstStart > BURST) {
      burstStart = Date.now();
      retries = 0;
    }
    if (retries >= MOST_RETRIES) return;
    retry = setTimeout(() => {
      retry = undefined;
      if (!allowed()) return;
      retries++;
      void resume(audio.error !== null || audio.ended);
    }, RETRY_PAUSE);
  }

  const resumeNow = () => void resume();

  function watch(track: MediaStreamTrack | undefined): void {
    if (track === watched) return;
    watched?.removeEventListener('unmute', resumeNow);
    watched?.removeEventListener('ended', scheduleRetry);
    watched = track;
    watched?.addEventListener('unmute', resumeNow);
    watched?.addEventListener('ended', scheduleRetry);
  }

  const stops = ['pause', 'ended', 'emptied', 'stalled'];
  for (const stop of stops) audio.addEventListener(stop, scheduleRetry);
  audio.addEventListener('canplay', resumeNow);

  return {
    resume,
    check: () => {
      if (audio.paused || audio.ended || stream?.active === false) scheduleRetry();
    },
    dispose: () => {
      disposed = true;
      generation++;
      clearTimeout(retry);
      watch(undefined);
      for (const stop of stops) audio.removeEventListener(stop, scheduleRetry);
      audio.removeEventListener('canplay', resumeNow);
    },
  };
}
