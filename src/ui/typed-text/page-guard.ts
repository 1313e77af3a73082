/** Has the browser ask whoever closes or reloads the page, until the returned function is called. */
export function guardPage(): () => void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  addEventListener('beforeunload', ask);
  return () => removeEventListener('beforeunload', ask);
}
