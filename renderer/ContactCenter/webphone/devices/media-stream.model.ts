/** Stops a stream. The browser says nothing of that by itself, so whoever feeds the stream is told. */
export function releaseMediaStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) {
    track.stop();
    stream.removeTrack(track);
    stream.dispatchEvent(new MediaStreamTrackEvent('removetrack', { track }));
  }
}
