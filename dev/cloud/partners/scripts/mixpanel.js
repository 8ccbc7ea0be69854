// Replaces the analytics library. Sends each event at once instead of collecting several.
window.mixpanel = {
  init(token, options = {}) {
    this.token = token;
    options.loaded?.(this);
  },
  identify(userId) {
    this.userId = userId;
  },
  track(event, properties = {}) {
    const { token, userId: distinct_id } = this;
    fetch('https://api-js.mixpanel.com/track', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ event, properties: { ...properties, token, distinct_id } }),
      keepalive: true,
    });
  },
};
