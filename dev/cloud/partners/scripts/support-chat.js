// Replaces the support chat. Offers the functions and the frame that the application expects.
(() => {
  const id = 'hubspot-messages-iframe-container';
  const frame = () => document.getElementById(id);
  const widget = {
    // Looks the frame up in the page each time, so the answer stays right after remove().
    status: () => ({ loaded: Boolean(frame()), pending: false }),
    load() {
      // A second load() keeps the existing frame and its conversation.
      if (frame()) return;
      const element = document.createElement('iframe');
      element.id = id;
      element.title = 'Support chat';
      element.src = 'https://app.hubspot.com/conversations-visitor';
      element.style.cssText =
        'position:fixed;right:24px;bottom:24px;z-index:10000;width:360px;height:480px;border:0;border-radius:12px;box-shadow:0 12px 40px rgb(17 35 54/.3);display:none';
      document.body.append(element);
    },
    open() {
      if (frame()) frame().style.display = 'block';
    },
    close() {
      if (frame()) frame().style.display = 'none';
    },
    remove: () => frame()?.remove(),
    refresh() {},
  };
  window.HubSpotConversations = { widget };
  // Loads by default: a page without settings gets the frame too. It stays hidden until open().
  if (window.hsConversationsSettings?.loadImmediately !== false) widget.load();
  // Runs last, because the listeners may use window.HubSpotConversations at once.
  window.hsConversationsOnReady?.forEach((listener) => listener());
})();
