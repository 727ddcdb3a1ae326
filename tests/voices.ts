import type { Page } from '@playwright/test';

/** Gives every page of the browser a microphone that beeps each second. */
export const MICROPHONES = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/** The players whose voices come out of the loudspeaker: what is muted, paused or silent does not. */
export const heardOn = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    const context = new AudioContext();
    const voices = [...document.querySelectorAll<HTMLAudioElement>('#remote-audio audio')];
    const isHeard = async (audio: HTMLAudioElement) => {
      if (audio.muted || audio.paused || !audio.volume || !audio.srcObject) return false;
      const analyser = context.createAnalyser();
      context.createMediaStreamSource(audio.srcObject as MediaStream).connect(analyser);
      const samples = new Float32Array(analyser.fftSize);
      for (const end = performance.now() + 2500; performance.now() < end; ) {
        analyser.getFloatTimeDomainData(samples);
        if (Math.max(...samples) > 0.01) return true;
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
      return false;
    };
    const heard = await Promise.all(voices.map(isHeard));
    await context.close();
    return voices.filter((_, index) => heard[index]).map(({ dataset }) => dataset.remoteVoice!);
  });
