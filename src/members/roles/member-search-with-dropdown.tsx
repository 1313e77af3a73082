import { Box, ClickAwayListener, Paper, Typography } from '@mui/material';
import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react';
import { SearchField } from '../../ui/filters/search-field.tsx';
import { LongMenuList } from '../../ui/menus/long-menu-list.tsx';
import { CheckboxMenuItem } from '../../ui/menus/option-menu.tsx';
import { MemberAvatar } from '../member-avatar.tsx';
import { getMemberRoleLabel, type Role } from '../roles.ts';
import type { TeamMember } from '../team-members.ts';

/** The text with the first match of the query marked. */
function highlightMatch(text: string, query: string) {
  const start = query.trim() ? text.toLowerCase().indexOf(query.toLowerCase()) : -1;
  if (start < 0) return text;
  const end = start + query.length;
  return (
    <>
      {text.slice(0, start)}
      <mark style={{ backgroundColor: '#EBD2F9', color: 'inherit' }}>{text.slice(start, end)}</mark>
      {text.slice(end)}
    </>
  );
}

interface Props {
  searchQuery: string;
  onSearchChange: (text: string) => void;
  /** Members who match the search. */
  members: readonly TeamMember[];
  selectedMemberIds: ReadonlySet<string>;
  /** Members whose tick can't be changed. */
  fixedMemberIds: ReadonlySet<string>;
  onToggleMember: (accountId: string) => void;
  roleDefinitions: readonly Role[];
}

/** Search field with a list of members to tick. */
export function MemberSearchWithDropdown({
  searchQuery,
  onSearchChange,
  members,
  selectedMemberIds,
  fixedMemberIds,
  onToggleMember,
  roleDefinitions,
}: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const list = useRef<HTMLUListElement>(null);
  const open = () => setIsOpen(true);
  const enterList = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown' && event.key !== 'Enter') return;
    // Otherwise "Enter" would submit the surrounding form.
    event.preventDefault();
    list.current?.querySelector<HTMLElement>('[role^="menuitem"]:not([aria-disabled="true"])')?.focus();
  };
  const closeWithKey = ({ key, currentTarget }: KeyboardEvent) => {
    if (key !== 'Escape') return;
    currentTarget.querySelector('input')?.focus();
    setIsOpen(false);
  };
  const closeWhenLeft = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) setIsOpen(false);
  };
  return (
    <ClickAwayListener onClickAway={() => setIsOpen(false)}>
      <Box
        onKeyDown={closeWithKey}
        onBlur={closeWhenLeft}
        sx={{ position: 'relative', width: { xs: '100%', md: 'auto' } }}
      >
        <SearchField
          aria-label="search-team-members"
          placeholder="Search a member by name or email"
          value={searchQuery}
          onChange={(text) => {
            open();
            onSearchChange(text);
          }}
          onFocus={open}
          onClick={open}
          onKeyDown={enterList}
          width={336}
        />
        {isOpen && searchQuery.trim() && members.length > 0 && (
          <Paper
            elevation={8}
            sx={{
              position: 'absolute',
              zIndex: 2,
              top: 36,
              right: 0,
              width: { xs: '100%', sm: 460 },
              maxHeight: 360,
              overflowY: 'auto',
            }}
          >
            <Typography variant="subtitle1" sx={{ px: 2, pt: 1.5, textTransform: 'uppercase' }}>
              Search Members
            </Typography>
            <LongMenuList ref={list} aria-label="Members">
              {members.map(({ accountId, name, email, roleId }) => (
                <CheckboxMenuItem
                  key={accountId}
                  checked={selectedMemberIds.has(accountId)}
                  disabled={fixedMemberIds.has(accountId)}
                  onClick={() => onToggleMember(accountId)}
                >
                  <MemberAvatar name={name} colorKey={email} />
                  <Box sx={{ flex: 1, minWidth: 0, mx: 1.5 }}>
                    <Typography noWrap variant="body2" sx={{ fontWeight: 600 }}>
                      {highlightMatch(name, searchQuery)}
                    </Typography>
                    <Typography noWrap variant="body2" color="textSecondary">
                      {highlightMatch(email, searchQuery)}
                    </Typography>
                  </Box>
                  <Typography noWrap variant="body2" sx={{ maxWidth: '30%' }}>
                    {getMemberRoleLabel(roleId, roleDefinitions)}
                  </Typography>
                </CheckboxMenuItem>
              ))}
            </LongMenuList>
          </Paper>
        )}
      </Box>
    </ClickAwayListener>
  );
}
