import { FarEnd } from './far-end.ts';
import type { LocalLine } from './line.ts';

const toBase64 = async (piece: Blob) =>
  btoa(Array.from(new Uint8Array(await piece.arrayBuffer()), (byte) => String.fromCharCode(byte)).join(''));

/**
 * Most bytes of sound in one message, far below what the exchange takes. A browser's own question holds up the page, and
 * hands out all that was recorded meanwhile at once.
 */
const LARGEST_PIECE = 256 * 1024;

const cut = (piece: Blob): Blob[] =>
  Array.from({ length: Math.ceil(piece.size / LARGEST_PIECE) }, (_, index) =>
    piece.slice(index * LARGEST_PIECE, (index + 1) * LARGEST_PIECE),
  );

/** Sound of one call. It passes through a real peer connection, whose far end is in the same window. */
export class CallSound {
  /** Sound from the far end. */
  readonly remote = new MediaStream();
  readonly #line: Pick<LocalLine, 'send'>;
  readonly #callSid: string;
  microphone?: MediaStream;
  #sender?: RTCRtpSender;
  #farEnd?: FarEnd;
  #isMuted = false;
  #closings: (() => void)[] = [];
  #isClosed = false;
  #sent: Promise<void> = Promise.resolve();
  /** Bytes of the recording that were sent. */
  #length = 0;

  constructor(line: Pick<LocalLine, 'send'>, callSid: string) {
    this.#line = line;
    this.#callSid = callSid;
  }

  /** Opens the microphone; during the call, another one takes its place. */
  async openMicrophone(constraints: MediaTrackConstraints = {}): Promise<MediaStream> {
    const opened = await navigator.mediaDevices.getUserMedia({ audio: constraints });
    const [track] = opened.getAudioTracks();
    for (const previous of this.microphone?.getTracks() ?? []) previous.stop();
    this.microphone = opened;
    await this.#sender?.replaceTrack(track ?? null);
    this.mute(this.#isMuted);
    this.#farEnd?.hear(opened);
    if (this.#isClosed) void this.close();
    return opened;
  }

  async connect(Connection: typeof RTCPeerConnection = RTCPeerConnection): Promise<void> {
    const microphone = this.microphone;
    const [track] = microphone?.getAudioTracks() ?? [];
    if (!microphone || !track) throw new Error('The microphone is not open');
    const near = new Connection();
    const far = new RTCPeerConnection();
    const farEnd = new FarEnd((piece) => this.#sendRecorded(piece));
    this.#farEnd = farEnd;
    farEnd.hear(microphone);
    this.#closings.push(
      () => near.close(),
      () => far.close(),
    );
    near.onicecandidate = ({ candidate }) => void far.addIceCandidate(candidate ?? undefined);
    far.onicecandidate = ({ candidate }) => void near.addIceCandidate(candidate ?? undefined);
    near.ontrack = ({ track: heard }) => this.remote.addTrack(heard);
    this.#sender = near.addTrack(track, microphone);
    for (const spoken of farEnd.voice.getTracks()) far.addTrack(spoken, farEnd.voice);
    await near.setLocalDescription();
    await far.setRemoteDescription(near.localDescription!);
    await far.setLocalDescription();
    await near.setRemoteDescription(far.localDescription!);
  }

  /** Mutes the sent track, as the calling packages do, even when it isn't the microphone's. */
  mute(isMuted: boolean): void {
    this.#isMuted = isMuted;
    const track = this.#sender?.track ?? this.microphone?.getAudioTracks()[0];
    if (track) track.enabled = !isMuted;
  }

  sendDigits(digits: string): void {
    this.#sender?.dtmf?.insertDTMF(digits);
  }

  /** Sends the service a piece of the call's recording. The last one has no sound. */
  #sendRecorded(piece?: Blob): Promise<void> {
    this.#sent = this.#sent.then(async () => {
      for (const part of piece ? cut(piece) : [undefined]) {
        const sound = part && (await toBase64(part));
        this.#line.send({ type: 'sound', callSid: this.#callSid, start: this.#length, sound });
        this.#length += part?.size ?? 0;
      }
    });
    return this.#sent;
  }

  record(isRecorded: boolean, announcement?: string): void {
    this.#farEnd?.record(isRecorded, announcement);
  }

  /** Ends the call's sound. Settles once the service has been sent all that was recorded. */
  async close(): Promise<void> {
    this.#isClosed = true;
    for (const track of this.microphone?.getTracks() ?? []) track.stop();
    for (const close of this.#closings.splice(0)) close();
    const farEnd = this.#farEnd;
    this.#farEnd = undefined;
    if (!farEnd) return;
    await farEnd.close().catch(console.error);
    await this.#sendRecorded();
  }
}
