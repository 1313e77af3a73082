import { useEffect, useEffectEvent } from 'react';
import { useController, useFormContext } from 'react-hook-form';

/** Placeholder for the line of a message, so that nothing moves when one appears. */
const FREE_LINE = ' ';

/**
 * A field of the surrounding form, with the message to show below it. The message goes as soon as the value is valid
 * again, whether it was typed, pasted or set by code. `disabled` is watched too, since the rules may depend on it.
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
  return {
    field,
    fieldState,
    isInvalid: invalid,
    message: error?.message || (hasRules ? FREE_LINE : undefined),
  };
}
