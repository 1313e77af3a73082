/**
 * Script with which a frame reports its height: once its pictures are there, and whenever it changes. It must be the same
 * for every frame (`name` is the frame's own), since the desktop application's policy knows it by its digest.
 */
export const RESIZE_SCRIPT = `
  const sendHeight = () =>
    parent.postMessage({ type: 'resize', height: document.body.scrollHeight, iframeId: name }, '*');
  addEventListener('load', () => new ResizeObserver(sendHeight).observe(document.body));
`;
