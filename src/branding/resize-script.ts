/**
 * Script with which a frame reports its height: once its pictures are there, and whenever it changes. Browsers observe
 * nothing in a frame that is out of sight, so that the first report must not wait for that. The script must be the same for
 * every frame (`name` is the frame's own), since the desktop application's policy knows it by its digest.
 */
export const RESIZE_SCRIPT = `
  const sendHeight = () =>
    parent.postMessage({ type: 'resize', height: document.body.scrollHeight, iframeId: name }, '*');
  addEventListener('load', () => {
    sendHeight();
    new ResizeObserver(sendHeight).observe(document.body);
  });
`;
