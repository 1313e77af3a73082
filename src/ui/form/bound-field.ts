import { useEffect, useEffectEvent } from 'react';
import { useController, useFormContext } from 'react-hook-form';

/** Takes the line of a message that isn't there, so that nothing moves when it comes. */
const FREE_LINE = ' ';

/**
 * A field of the surrounding form with the text that stands under it. A message goes as soon as the value keeps
 * to the rules again, whether it was typed, pasted or set. Other rules can hold for a field that is disabled.
 */
export function useBoundField(name: string, disabled = false) {
  const { control, trigger } = useFormContext();
  const { field, fieldState } = useController({ name });
  const { invalid, error } = fieldState;

  const checkAgain = useEffectEvent(() => {
    if (invalid) void trigger(name);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new value is checked
  useEffect(() => checkAgain(), [field.value, disabled]);

  const hasRules = Boolean(control._options.resolver);
  return { field, isInvalid: invalid, message: error?.message || (hasRules ? FREE_LINE : undefined) };
}
