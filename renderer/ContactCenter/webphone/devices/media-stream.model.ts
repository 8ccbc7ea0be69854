/**
 * Stops the stream. Also dispatches "removetrack", which browsers don't do for changes by scripts.
 */
export function releaseMediaStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) {
    track.stop();
    stream.removeTrack(track);
    stream.dispatchEvent(new MediaStreamTrackEvent('removetrack', { track }));
  }
}
