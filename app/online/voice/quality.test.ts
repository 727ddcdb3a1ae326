/*
 * Checks that voiceDescription changes the format parameters of Opus in audio sections and nothing
 * else, whichever line ending the description uses.
 */
import { expect, it } from 'vitest';
import { voiceDescription } from './quality';

/**
 * The empty last item gives the text its closing line break, which the rewriting has to keep.
 */
const audio = (...lines: string[]) => ['v=0', 'm=audio 9 UDP/TLS/RTP/SAVPF 111 0', ...lines, ''].join('\r\n');
const OPUS = 'a=rtpmap:111 opus/48000/2';
const ADDED = 'maxaveragebitrate=256000;maxplaybackrate=48000';

// Each row holds a name, the given text and the expected one. In the last, payload 111 is Opus
// only under the video section, so nothing may change.
it.each([
  [
    'keeps other settings in their place',
    audio(OPUS, 'a=fmtp:111 minptime=10;useinbandfec=1'),
    audio(OPUS, `a=fmtp:111 minptime=10;useinbandfec=1;${ADDED}`),
  ],
  [
    'replaces its own where they stand',
    audio(OPUS, 'a=fmtp:111 maxplaybackrate=16000; maxaveragebitrate=64000'),
    audio(OPUS, 'a=fmtp:111 maxplaybackrate=48000;maxaveragebitrate=256000'),
  ],
  [
    'adds a missing line after its codec',
    audio(OPUS, 'a=sendrecv'),
    audio(OPUS, `a=fmtp:111 ${ADDED}`, 'a=sendrecv'),
  ],
  [
    'leaves other codecs and sections alone',
    audio('a=rtpmap:0 PCMU/8000', 'm=video 9 RTP/SAVPF 111', OPUS),
    audio('a=rtpmap:0 PCMU/8000', 'm=video 9 RTP/SAVPF 111', OPUS),
  ],
])('asks for full voices: %s', (_, given, expected) => {
  expect(voiceDescription({ type: 'offer', sdp: given })).toEqual({ type: 'offer', sdp: expected });
  // The same rows run again with bare line feeds, which must not turn into CRLF.
  const plain = (sdp: string) => sdp.replaceAll('\r\n', '\n');
  expect(voiceDescription({ type: 'offer', sdp: plain(given) }).sdp).toBe(plain(expected));
});
