import { getStoredEnvironment } from '../../core/environments.ts';

/** Voice of the invented person at the far end, who talks as long as the call lasts. */
function makeVoice(): { stream: MediaStream; stop: () => void } {
  const context = new AudioContext();
  const audio = new Audio();
  audio.crossOrigin = 'anonymous';
  audio.src = `${getStoredEnvironment().baseUrl}/line/voice`;
  audio.loop = true;
  const output = context.createMediaStreamDestination();
  context.createMediaElementSource(audio).connect(output);
  void context.resume();
  audio.play().catch(console.error);
  const stop = () => {
    audio.pause();
    void context.close();
  };
  return { stream: output.stream, stop };
}

/** Sound of one call. It passes through a real peer connection, whose far end is in the same window. */
export class CallSound {
  /** Sound from the far end. */
  readonly remote = new MediaStream();
  #microphone?: MediaStream;
  #sender?: RTCRtpSender;
  #isMuted = false;
  #closings: (() => void)[] = [];
  #isClosed = false;

  /** Opens the microphone; during the call, another one takes its place. */
  async openMicrophone(constraints: MediaTrackConstraints | true = true): Promise<MediaStream> {
    const opened = await navigator.mediaDevices.getUserMedia({ audio: constraints });
    const [track] = opened.getAudioTracks();
    for (const previous of this.#microphone?.getTracks() ?? []) previous.stop();
    this.#microphone = opened;
    await this.#sender?.replaceTrack(track ?? null);
    this.mute(this.#isMuted);
    if (this.#isClosed) this.close();
    return opened;
  }

  async connect(Connection: typeof RTCPeerConnection = RTCPeerConnection): Promise<void> {
    const microphone = this.#microphone;
    const [track] = microphone?.getAudioTracks() ?? [];
    if (!microphone || !track) throw new Error('The microphone is not open');
    const near = new Connection();
    const far = new RTCPeerConnection();
    const voice = makeVoice();
    this.#closings.push(
      voice.stop,
      () => near.close(),
      () => far.close(),
    );
    near.onicecandidate = ({ candidate }) => void far.addIceCandidate(candidate ?? undefined);
    far.onicecandidate = ({ candidate }) => void near.addIceCandidate(candidate ?? undefined);
    near.ontrack = ({ track: heard }) => this.remote.addTrack(heard);
    this.#sender = near.addTrack(track, microphone);
    for (const spoken of voice.stream.getTracks()) far.addTrack(spoken, voice.stream);
    await near.setLocalDescription();
    await far.setRemoteDescription(near.localDescription!);
    await far.setLocalDescription();
    await near.setRemoteDescription(far.localDescription!);
  }

  /** Mutes the sent track, as the calling packages do, even when it isn't the microphone's. */
  mute(isMuted: boolean): void {
    this.#isMuted = isMuted;
    const track = this.#sender?.track ?? this.#microphone?.getAudioTracks()[0];
    if (track) track.enabled = !isMuted;
  }

  sendDigits(digits: string): void {
    this.#sender?.dtmf?.insertDTMF(digits);
  }

  close(): void {
    this.#isClosed = true;
    for (const track of this.#microphone?.getTracks() ?? []) track.stop();
    for (const close of this.#closings.splice(0)) close();
  }
}
