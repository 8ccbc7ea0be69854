// Replaces the walkthrough player. Instead of starting a guide, it shows the guide's id.
(() => {
  const run = (command, settings) => {
    // Only "boot" has an effect. It needs the player object, so that must exist before queued
    // commands run.
    if (command === 'boot') window.inline_manual_player.user = settings;
  };
  // Reads the commands that the page queued before this script loaded. This must happen before
  // window.InlineManual is replaced below, or the queue would be lost.
  const waiting = window.InlineManual?.q ?? [];
  window.inline_manual_player = {
    activateTopic(topic) {
      document.getElementById('walkthrough')?.remove();
      const box = document.createElement('button');
      box.id = 'walkthrough';
      box.textContent = `Guide ${topic} starts here. Click to close.`;
      box.style.cssText =
        'position:fixed;left:24px;bottom:24px;z-index:10000;padding:16px 20px;border:0;border-radius:8px;color:#fff;background:#754ce7;font:14px/20px system-ui;cursor:pointer';
      box.onclick = () => box.remove();
      document.body.append(box);
    },
  };
  window.InlineManual = run;
  waiting.forEach((parts) => run(...parts));
})();
