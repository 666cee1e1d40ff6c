import type { CallInfo, CallState } from '../../core/navigation/callContext.ts';
import type { CallSignal } from '../signals/callSignals.ts';
import { connectionPathFromStats, statsReportToArray } from './connectionPath.ts';

const CONNECT_MS = 30_000;
const RECONNECT_MS = 20_000;
/** Most interruptions pass by themselves within this time. */
const REPAIR_DELAY_MS = 2000;
/** Each further attempt waits longer, for networks so slow that the answer to one would meet the next. */
const MORE_DELAY_MS = 1000;

export interface PeerEvents {
  send(signal: CallSignal): void;
  onRemoteStream(stream: MediaStream): void;
  /** Also after each interruption. */
  onConnected(): void;
  onPath(path: CallState['path']): void;
  /** And again at each attempt to repair the connection. */
  onInterrupted(): void;
  /** The connection did not come, or not come back, in time. */
  onGivenUp(): void;
}

/** The media connection of one call. It is there from the first ring, since signals arrive before the microphone does. */
export class CallPeer {
  private connection: RTCPeerConnection | null = null;
  /** Candidates of the other side that can't be added before its description is set. */
  private waitingCandidates: RTCIceCandidateInit[] = [];
  /** The newest offer or answer with its candidates so far, for devices that missed it. */
  private proposal: CallSignal[] = [];
  private answeredOffer = '';
  private hasAnswer = false;
  private offeredAt = 0;
  private watchdog: ReturnType<typeof setTimeout> | undefined;
  private repairTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly call: Pick<CallInfo, 'kind' | 'outgoing'>,
    private readonly events: PeerEvents,
  ) {}

  attach(stream: MediaStream, iceServers: RTCIceServer[]): void {
    // No `iceCandidatePoolSize`: on a busy device a browser sometimes loses what it gathered beforehand, and the call
    // never connects.
    const connection = new RTCPeerConnection({
      iceServers,
      iceTransportPolicy: 'all',
      bundlePolicy: 'max-bundle',
      rtcpMuxPolicy: 'require',
    });
    this.connection = connection;
    for (const track of stream.getTracks()) connection.addTrack(track, stream);
    connection.onicecandidate = ({ candidate }) => {
      if (candidate?.candidate) this.propose({ t: 'ice', candidate: candidate.toJSON() });
    };
    connection.ontrack = ({ streams, track }) => this.events.onRemoteStream(streams[0] ?? new MediaStream([track]));
    connection.onconnectionstatechange = () => this.followState(connection);
  }

  async makeOffer({ iceRestart = false } = {}): Promise<void> {
    const { connection } = this;
    if (!connection) return;
    this.offeredAt = performance.now();
    const { kind } = this.call;
    const wanted = { offerToReceiveAudio: true, offerToReceiveVideo: kind === 'video' };
    const offer = await connection.createOffer({ ...wanted, iceRestart });
    this.proposal = [];
    await connection.setLocalDescription(offer);
    this.propose({ t: 'offer', sdp: offer.sdp ?? '', kind });
  }

  /**
   * For the caller, so that two offers never cross: the callee has missed what was said, or one of the two is in another
   * network now.
   */
  resume(): void {
    if (!this.hasAnswer) this.repeatProposal();
    else if (performance.now() - this.offeredAt > REPAIR_DELAY_MS) {
      this.makeOffer({ iceRestart: true }).catch(() => undefined);
    }
  }

  async answerOffer(sdp: string): Promise<void> {
    const { connection } = this;
    if (!connection) return;
    if (sdp === this.answeredOffer) return this.repeatProposal();
    this.answeredOffer = sdp;
    this.armWatchdog(CONNECT_MS);
    await this.setRemote(connection, { type: 'offer', sdp });
    const answer = await connection.createAnswer();
    this.proposal = [];
    await connection.setLocalDescription(answer);
    this.propose({ t: 'answer', sdp: answer.sdp ?? '' });
  }

  async takeAnswer(sdp: string): Promise<void> {
    const { connection } = this;
    if (connection?.signalingState !== 'have-local-offer') return;
    this.hasAnswer = true;
    this.armWatchdog(CONNECT_MS);
    await this.setRemote(connection, { type: 'answer', sdp });
  }

  async takeCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    const wait = () => this.waitingCandidates.push(candidate);
    if (this.connection?.remoteDescription) await this.connection.addIceCandidate(candidate).catch(wait);
    else wait();
  }

  close(): void {
    this.stopTimers();
    this.connection?.close();
    this.connection = null;
  }

  private propose(signal: CallSignal): void {
    this.proposal.push(signal);
    this.events.send(signal);
  }

  private repeatProposal(): void {
    for (const signal of this.proposal) this.events.send(signal);
  }

  private async setRemote(connection: RTCPeerConnection, description: RTCSessionDescriptionInit): Promise<void> {
    await connection.setRemoteDescription(description);
    for (const candidate of this.waitingCandidates.splice(0)) void this.takeCandidate(candidate);
  }

  private followState(connection: RTCPeerConnection): void {
    const state = connection.connectionState;
    if (state === 'connected') {
      this.stopTimers();
      this.events.onConnected();
      void connection.getStats().then(
        (report) => this.events.onPath(connectionPathFromStats(statsReportToArray(report))),
        () => undefined,
      );
    } else if (state === 'disconnected' || state === 'failed') {
      this.armWatchdog(RECONNECT_MS);
      this.events.onInterrupted();
      if (state === 'failed' && this.call.outgoing) this.resume();
      if (!this.repairTimer) this.repairIn(REPAIR_DELAY_MS);
    }
  }

  /** Until the connection is back: an offer that is sent while there is no network is lost. */
  private repairIn(ms: number): void {
    this.repairTimer = setTimeout(() => {
      this.events.onInterrupted();
      if (this.call.outgoing) this.resume();
      this.repairIn(ms + MORE_DELAY_MS);
    }, ms);
  }

  private armWatchdog(limitMs: number): void {
    if (this.connection?.connectionState === 'connected') return;
    this.watchdog ??= setTimeout(() => this.events.onGivenUp(), limitMs);
  }

  private stopTimers(): void {
    clearTimeout(this.watchdog);
    clearTimeout(this.repairTimer);
    this.watchdog = undefined;
    this.repairTimer = undefined;
  }
}
