/*
 * Plays made-up connections through createVoiceHealth and checks which repairs it asks for, and
 * when. Each case says only how fast the counters grow; repairs turns that into samples and
 * messages from the other side, with the times passed in, so no real clock is involved. The
 * expected seconds rest on the default times of createVoiceHealth.
 */
import { expect, it } from 'vitest';
import { createVoiceHealth } from './health';
import type { MediaSample } from './measure';

/**
 * Well below the gap of 15 seconds after which the observation would start over.
 */
const PASS = 3000;

interface Course {
  /** How much each counter grows from one look to the next. */
  grows?: Partial<Record<keyof MediaSample, number>>;
  /** The other side says that it is sending, and how many packets more each time. */
  remote?: { active: boolean; packets: number };
  /**
   * Both this and the microphone count as true when a case leaves them out.
   */
  connected?: boolean;
  microphoneOpen?: boolean;
}

/** Looks every three seconds at a connection on this course, for two minutes, and notes when something is repaired. */
function repairs(course: Course): [kind: string, second: number][] {
  const { grows = {}, remote, connected = true, microphoneOpen = true } = course;
  const health = createVoiceHealth();
  const track = { readyState: 'live', enabled: true, muted: false } as MediaStreamTrack;
  const found: [string, number][] = [];
  // A counter that the course leaves out stays undefined, as in a browser that does not report it.
  // With a step of 0 it reads 100 at pass 10 and still 100 at pass 11, so the standstill counts
  // from second 30.
  const total = (key: keyof MediaSample, pass: number) => {
    const step = grows[key];
    // Everything works for the first half minute.
    return step === undefined ? undefined : Math.min(pass, 10) * 10 + Math.max(0, pass - 10) * step;
  };
  for (let pass = 0; pass < 40; pass++) {
    const at = pass * PASS;
    if (remote) {
      // The number has to grow for the other side to count as sending; with 0 packets more each
      // time, it is active but silent.
      const packets = pass * remote.packets;
      health.observeRemote({ v: 1, seq: pass + 1, active: remote.active, packets }, at);
    }
    const sample: MediaSample = {
      at,
      codec: 'audio/opus',
      sourceDuration: total('sourceDuration', pass),
      sourceEnergy: total('sourceEnergy', pass),
      txPackets: total('txPackets', pass),
      rxPackets: total('rxPackets', pass),
    };
    const kind = health.sample(sample, {
      connected,
      sendEnabled: microphoneOpen,
      receiveEnabled: true,
      track,
    });
    if (kind) found.push([kind, at / 1000]);
  }
  return found;
}

const working = { sourceDuration: 3, sourceEnergy: 1, txPackets: 150, rxPackets: 150 };

// A standstill since second 30 is first seen as 10 seconds long at the sample of second 42. The
// cooldown of 20 seconds then puts the next repairs at 63 and 84. None follows at 105, because
// three already lie within the last two minutes.
it.each<[string, Course, [string, number][]]>([
  ['a conversation', { grows: working, remote: { active: true, packets: 150 } }, []],
  ['a silent microphone that works', { grows: { ...working, sourceEnergy: 0, txPackets: 0 } }, []],
  [
    'a microphone whose clock stands still',
    { grows: { ...working, sourceDuration: 0, sourceEnergy: 0 } },
    [
      ['capture', 42],
      ['capture', 63],
      ['capture', 84],
    ],
  ],
  [
    'the same with the microphone closed',
    { grows: { ...working, sourceDuration: 0 }, microphoneOpen: false },
    [],
  ],
  [
    'speech that is not sent',
    { grows: { ...working, txPackets: 0 } },
    [
      ['sender', 42],
      ['sender', 63],
      ['sender', 84],
    ],
  ],
  [
    'nothing received from somebody silent',
    { grows: { ...working, rxPackets: 0 }, remote: { active: true, packets: 0 } },
    [],
  ],
  ['nothing received from an older version', { grows: { ...working, rxPackets: 0 } }, []],
  [
    'nothing received from somebody who sends',
    { grows: { ...working, rxPackets: 0 }, remote: { active: true, packets: 150 } },
    [
      ['receive', 42],
      ['receive', 63],
      ['receive', 84],
    ],
  ],
  ['a browser without counters', {}, []],
  ['no connection', { grows: { ...working, txPackets: 0 }, connected: false }, []],
])('tells loss from silence: %s', (_, course, expected) => {
  expect(repairs(course)).toEqual(expected);
});
