/** Media query for windows that are too low for bars which stay in view, such as those of a page enlarged to 400 %. */
export const LOWEST_WINDOWS = '@media (max-height: 319.95px)';

/** Style of bars that stay in view: where there is no room for them, they scroll away. Alerts then don't follow them. */
export const SCROLLS_AWAY_WHEN_LOW = { [LOWEST_WINDOWS]: { position: 'static', anchorName: 'none' } };
