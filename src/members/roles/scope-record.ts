import { ALL_SCOPES, type Scope } from '../../core/scope-catalogue.ts';
import { parseScope } from '../../core/scopes.ts';

/** A form's switches for rights, by resource and action. */
export type ScopeRecord = Record<string, Record<string, boolean>>;

/** Switches on the listed scopes only, not those they imply. */
export function buildScopeDefaults(scopes: readonly string[]): ScopeRecord {
  const record: ScopeRecord = {};
  for (const scope of ALL_SCOPES) {
    const { resource, action } = parseScope(scope)!;
    record[resource] ??= {};
    record[resource][action] = scopes.includes('*') || scopes.includes(scope);
  }
  return record;
}

export function scopeRecordToArray(record: ScopeRecord): Scope[] {
  return Object.entries(record).flatMap(([resource, actions]) =>
    Object.entries(actions)
      .filter(([, isOn]) => isOn)
      .map(([action]) => `${resource}.${action}` as Scope),
  );
}
