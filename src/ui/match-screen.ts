/**
 * Media query that goes on answering for the screen while the page is being printed. Paper is narrower than most
 * windows: lists would lose columns, and what is open or half typed would go.
 */
export function matchScreen(query: string): MediaQueryList {
  const paper = window.matchMedia('print');
  const asked = window.matchMedia(query);
  let matches = asked.matches;
  return Object.defineProperty(window.matchMedia(query), 'matches', {
    get: () => {
      if (!paper.matches) matches = asked.matches;
      return matches;
    },
  });
}
