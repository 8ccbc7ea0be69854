/** Stops a stream. The browser emits "removetrack" only for its own changes, so this dispatches the event. */
export function releaseMediaStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) {
    track.stop();
    stream.removeTrack(track);
    stream.dispatchEvent(new MediaStreamTrackEvent('removetrack', { track }));
  }
}
