import Chip from '@mui/material/Chip';
import type { CSSObject, Theme } from '@mui/material/styles';
import { type ComponentProps, memo, useState } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getShortDate } from '../../ui/dates.ts';
import { dragStyles, HANDLE_PROPS } from '../../ui/drag-order.ts';
import { capitalizeFirstLetter } from '../../ui/text.ts';
import type { MeetingType } from '../meeting-types.ts';
import { MeetingTypeRowMenu } from './row-menu.tsx';
import { statusOf } from './type-filters.ts';

/** The looks of all rows, set once for the table, so that hundreds of them follow the typing in the search field. */
export const getRowStyles = (theme: Theme): CSSObject => ({
  minHeight: 72,
  contentVisibility: 'auto',
  containIntrinsicSize: 'auto 72px',
  borderBottom: `1px solid ${theme.palette.divider}`,
  color: theme.palette.text.secondary,
  '&:last-child': { borderBottom: 0 },
  '& td': { overflow: 'hidden', textOverflow: 'ellipsis' },
  '& .name-cell': { display: 'flex', alignItems: 'center', gap: theme.spacing(1.5) },
  '& .texts': { minWidth: 0 },
  '& .texts > div': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  '& .name': {
    color: theme.palette.text.primary,
    fontSize: theme.typography.body1.fontSize,
    fontWeight: 700,
  },
  '& .badge': {
    display: 'grid',
    placeItems: 'center',
    flexShrink: 0,
    width: 40,
    height: 40,
    borderRadius: '50%',
    color: theme.palette.common.white,
    backgroundColor: theme.palette.greyBase[60],
    '&[data-scope=account]': { backgroundColor: theme.palette.orangeBase[60] },
  },
  '& .actions': {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: theme.spacing(0.5),
  },
  '& .icon-button': {
    display: 'inline-flex',
    flexShrink: 0,
    padding: 8,
    border: 0,
    borderRadius: '50%',
    background: 'none',
    color: theme.palette.grey.main,
    cursor: 'inherit',
    '&:hover': { backgroundColor: theme.palette.greyBase[96] },
  },
  '& .default': { color: theme.palette.error.main },
  '& .more': { cursor: 'pointer' },
  '& .manage': { display: 'flex', alignItems: 'center' },
  '& input[type=checkbox]': { width: 18, height: 18, margin: 0, accentColor: theme.palette.primary.main },
  ...dragStyles(theme),
});

const PARTS = {
  'Note Template': ({ noteTemplate }: MeetingType) => noteTemplate !== null,
  Script: ({ script }: MeetingType) => script !== null,
  'Doc-Gen': ({ documentTemplates }: MeetingType) => documentTemplates.length > 0,
};

const partsOf = (type: MeetingType) =>
  Object.entries(PARTS)
    .filter(([, isPart]) => isPart(type))
    .map(([name]) => name)
    .join(', ');

interface Props extends ComponentProps<'tr'> {
  teamId: string;
  type: MeetingType;
  creator?: string;
  hasCreator: boolean;
  hasDate: boolean;
  isManaged: boolean;
  isSelected: boolean;
  onTick: (id: string) => void;
}

export const MeetingTypeRow = memo(function MeetingTypeRow({
  teamId,
  type,
  creator = '',
  hasCreator,
  hasDate,
  isManaged,
  isSelected,
  onTick,
  ...row
}: Props) {
  const { $id, name, scope } = type;
  const status = capitalizeFirstLetter(statusOf(type));
  return (
    <tr className="type" {...row}>
      {isManaged && (
        <td>
          <div className="manage">
            <button
              type="button"
              className="icon-button"
              aria-label={`Move ${name}`}
              data-testid="drag-handle"
              {...HANDLE_PROPS}
            >
              <AppIcon icon="mdi:drag" />
            </button>
            <input
              type="checkbox"
              aria-label={`Select ${name}`}
              checked={isSelected}
              onChange={() => onTick($id)}
            />
          </div>
        </td>
      )}
      <td>
        <div className="name-cell">
          <span className="badge" data-scope={scope}>
            {scope === 'account' ? <AppIcon icon="mdi:account" /> : <AppIcon icon="mdi:account-group" />}
          </span>
          <div className="texts">
            <div className="name" title={name}>
              {name}
            </div>
            <div>{partsOf(type)}</div>
          </div>
        </div>
      </td>
      {hasCreator && <td>{creator}</td>}
      <td>{status === 'Published' ? status : <Chip size="small" variant="outlined" label={status} />}</td>
      {hasDate && <td>{getShortDate(type.$updatedAt)}</td>}
      <td>
        <div className="actions">
          <RowActions teamId={teamId} type={type} />
        </div>
      </td>
    </tr>
  );
});

/** A row's menu is made when it is first opened: long lists have hundreds. */
function RowActions({ teamId, type }: { teamId: string; type: MeetingType }) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [wasOpened, setWasOpened] = useState(false);
  return (
    <>
      {wasOpened && (
        <MeetingTypeRowMenu teamId={teamId} type={type} anchorEl={anchor} onClose={() => setAnchor(null)} />
      )}
      {type.default && <AppIcon icon="mdi:star" aria-label="Team's default" className="default" />}
      <button
        type="button"
        className="icon-button more"
        aria-label={`Actions for ${type.name}`}
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={(event) => {
          setAnchor(event.currentTarget);
          setWasOpened(true);
        }}
      >
        <AppIcon icon="mdi:dots-vertical" />
      </button>
    </>
  );
}
