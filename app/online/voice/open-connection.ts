/** What Firefox calls by other names until the summer of 2023. */
const STATES: Partial<Record<RTCIceConnectionState, RTCPeerConnectionState>> = {
  checking: 'connecting',
  completed: 'connected',
};

/**
 * A connection to another player's device. Firefox of those years doesn't say how a connection stands, only how the way
 * to the other side does, which is as good for voices.
 */
export function openConnection(options: RTCConfiguration): RTCPeerConnection {
  const pc = new RTCPeerConnection(options);
  if ('connectionState' in pc) return pc;
  const older = pc as RTCPeerConnection;
  Object.defineProperty(older, 'connectionState', {
    get: () => STATES[older.iceConnectionState] ?? older.iceConnectionState,
  });
  older.addEventListener('iceconnectionstatechange', () =>
    older.dispatchEvent(new Event('connectionstatechange')),
  );
  return older;
}
