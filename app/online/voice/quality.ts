/** How the microphone is asked for, live and for recorded messages. */
export const VOICE_CAPTURE: MediaTrackConstraints = {
  echoCancellation: true,
  noiseSuppression: true,
  autoGainControl: true,
  sampleRate: { ideal: 48_000 },
  channelCount: { ideal: 1 },
};

/** Bits per second. */
export const VOICE_BITRATE = 256_000;
export const VOICE_RECORDING_BITRATE = VOICE_BITRATE;

const changes = new WeakMap<RTCRtpSender, Promise<boolean>>();

async function setBitrate(sender: RTCRtpSender): Promise<boolean> {
  try {
    const parameters = sender.getParameters();
    if (!parameters.encodings.length) return false;
    for (const encoding of parameters.encodings) encoding.maxBitrate = VOICE_BITRATE;
    await sender.setParameters(parameters);
    return true;
  } catch {
    return false;
  }
}

/**
 * Gives the sender the bit rate of voices; false where the platform does not let it. One change follows the other,
 * each with the parameters of its own moment: a browser refuses parameters that are no longer the latest.
 */
export function configureVoiceSender(sender: RTCRtpSender | undefined): Promise<boolean> {
  if (!sender) return Promise.resolve(false);
  const change = (changes.get(sender) ?? Promise.resolve(true)).then(() => setBitrate(sender));
  changes.set(sender, change);
  return change;
}

const OPUS_PAYLOAD = /^a=rtpmap:(\d+) opus\/48000(?:\/\d+)?$/i;

/** The format parameters of one payload with those of voices put in; the others keep their place and value. */
function voiceParameters(text: string): string {
  const parameters = new Map<string, string>();
  for (const part of text.split(';')) {
    const [, name, value = ''] = /^([^=]*)=?(.*)$/.exec(part.trim())!;
    if (name) parameters.set(name.toLowerCase(), value);
  }
  parameters.set('maxaveragebitrate', String(VOICE_BITRATE));
  parameters.set('maxplaybackrate', '48000');
  return [...parameters].map(([name, value]) => `${name}=${value}`).join(';');
}

function voiceSection(section: string, lineEnd: string): string {
  if (!section.startsWith('m=audio ')) return section;
  const lines = section.split(/\r?\n/);
  for (const payload of lines.flatMap((line) => OPUS_PAYLOAD.exec(line)?.[1] ?? [])) {
    const prefix = `a=fmtp:${payload} `;
    const given = lines.findIndex((line) => line.startsWith(prefix));
    const format = prefix + voiceParameters(lines[given]?.slice(prefix.length) ?? '');
    const codec = lines.findIndex((line) => line.startsWith(`a=rtpmap:${payload} `));
    if (given < 0) lines.splice(codec + 1, 0, format);
    else lines[given] = format;
  }
  return lines.join(lineEnd);
}

/** Asks the other side for full voices: Opus takes from the receiver's description how well it may sound. */
export function voiceDescription<D extends RTCSessionDescriptionInit>(description: D): D {
  const { type, sdp } = description;
  if (!sdp) return description;
  const lineEnd = sdp.includes('\r\n') ? '\r\n' : '\n';
  const sections = sdp.split(/^(?=m=)/m).map((section) => voiceSection(section, lineEnd));
  return { type, sdp: sections.join('') } as D;
}

/** Makes and takes the offer or answer that it is time for. */
export async function setVoiceLocalDescription(connection: RTCPeerConnection): Promise<void> {
  const offers = ['stable', 'have-local-offer', 'have-remote-pranswer'].includes(connection.signalingState);
  const description = await (offers ? connection.createOffer() : connection.createAnswer());
  await connection.setLocalDescription(voiceDescription(description));
  await Promise.all(connection.getSenders().map(configureVoiceSender));
}

/** Opus first. An older web view keeps the codec that it negotiates by itself. */
export function preferVoiceCodec(transceiver: RTCRtpTransceiver | undefined): void {
  try {
    const codecs = RTCRtpReceiver.getCapabilities('audio')?.codecs ?? [];
    const isOpus = ({ mimeType }: RTCRtpCodec) => mimeType.toLowerCase() === 'audio/opus';
    if (!codecs.some(isOpus)) return;
    transceiver?.setCodecPreferences([...codecs.filter(isOpus), ...codecs.filter((codec) => !isOpus(codec))]);
  } catch {
    // The preference is a wish.
  }
}
