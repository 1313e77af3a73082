/** Does some work each second from now on, whether or not it has failed before. */
export function everySecond(work: () => void): void {
  setInterval(() => {
    try {
      work();
    } catch (error) {
      console.error(error);
    }
  }, 1000);
}
