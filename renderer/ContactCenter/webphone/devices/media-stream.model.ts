/**
 * Stops the stream. Also dispatches "removetrack", because the
 * browser does so only for its own changes.
 */
export function releaseMediaStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) {
    track.stop();
    stream.removeTrack(track);
    stream.dispatchEvent(new MediaStreamTrackEvent('removetrack', { track }));
  }
}
