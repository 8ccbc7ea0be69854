// Stands for the walkthrough player: it takes the commands that wait for it and shows which guide would run.
(() => {
  const run = (command, settings) => {
    if (command === 'boot') window.inline_manual_player.user = settings;
  };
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
