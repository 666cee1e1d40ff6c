/** What a test can see and do of a page's calls. */
interface Probe {
  /** Set before a call: the browser finds no direct way. */
  isRelayOnly: boolean;
  /** Set before a call: how the user answers the browser's question about the microphone. */
  permission(): Promise<void>;
  /** What is in use now. */
  held(): { tracks: number; connections: number; ringtones: number; wakeLocks: number };
  /** What has arrived on the newest connection. */
  received(): Promise<{ energy: number; seconds: number; frames: number; route: string }>;
  /** Lets the running timers of this length expire now; false when there is none. */
  expire(ms: number): boolean;
  setHidden(isHidden: boolean): void;
}

declare global {
  interface Window {
    probe: Probe;
  }
}

/** Runs in the page before the application. Media and connections stay real; a headless browser has no wake lock. */
export function installProbe(): void {
  const tracks: MediaStreamTrack[] = [];
  const connections: RTCPeerConnection[] = [];
  const ringtones = new Set<AudioScheduledSourceNode>();
  const wakeLocks = new Set<object>();
  const timers = new Map<unknown, { ms?: number; work(): void }>();

  const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  navigator.mediaDevices.getUserMedia = async (wanted) => {
    await window.probe.permission();
    const stream = await capture(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  };

  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(options: RTCConfiguration = {}) {
      super(window.probe.isRelayOnly ? { ...options, iceTransportPolicy: 'relay' } : options);
      connections.push(this);
    }
  };

  const { start, stop } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (...times) {
    if (this.loop) ringtones.add(this);
    start.apply(this, times);
  };
  AudioBufferSourceNode.prototype.stop = function (...times) {
    ringtones.delete(this);
    stop.apply(this, times);
  };

  navigator.wakeLock.request = async () => {
    const lock = { release: async () => void wakeLocks.delete(lock) } as WakeLockSentinel;
    wakeLocks.add(lock);
    return lock;
  };

  const [setTimer, clearTimer] = [window.setTimeout.bind(window), window.clearTimeout.bind(window)];
  Object.assign(window, {
    setTimeout(work: (...values: unknown[]) => void, ms?: number, ...values: unknown[]) {
      const expire = () => {
        window.clearTimeout(id);
        work(...values);
      };
      // The limits of ringing and of reconnecting run out when the test says so, however slow the machine is.
      const id: number = setTimer(expire, ms === 45_000 || ms === 20_000 ? 3_600_000 : ms);
      timers.set(id, { ms, work: expire });
      return id;
    },
    clearTimeout(id?: number) {
      timers.delete(id);
      clearTimer(id);
    },
  });

  window.probe = {
    isRelayOnly: false,
    permission: async () => {},
    held: () => ({
      tracks: tracks.filter(({ readyState }) => readyState === 'live').length,
      connections: connections.filter(({ signalingState }) => signalingState !== 'closed').length,
      ringtones: ringtones.size,
      wakeLocks: wakeLocks.size,
    }),
    async received() {
      const report = await connections.at(-1)!.getStats();
      const stats = [...report.values()];
      const inbound = (kind: string) => stats.find((one) => one.type === 'inbound-rtp' && one.kind === kind) ?? {};
      const pair = report.get(stats.find(({ type }) => type === 'transport')?.selectedCandidatePairId);
      return {
        energy: inbound('audio').totalAudioEnergy ?? 0,
        seconds: inbound('audio').totalSamplesDuration ?? 0,
        frames: inbound('video').framesDecoded ?? 0,
        route: report.get(pair?.localCandidateId)?.candidateType,
      };
    },
    expire(ms) {
      const due = [...timers.values()].filter((timer) => timer.ms === ms);
      for (const { work } of due) work();
      return due.length > 0;
    },
    setHidden(isHidden) {
      Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true });
      Object.defineProperty(document, 'visibilityState', {
        value: isHidden ? 'hidden' : 'visible',
        configurable: true,
      });
      document.dispatchEvent(new Event('visibilitychange'));
    },
  };
}
