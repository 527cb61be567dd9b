/** What a placed view shows below its heading. Each content is loaded when a layout first has one. */
import type { Component } from 'svelte';
import { e_ViewType } from '../../../core/enumerations';
import { byVersion } from '../../../core/versions';
import type { PlacedView } from '../placedView.svelte';
import type { ViewUserSetting } from '../records';

/** Loads the component of a content, which is drawn anew for each reload. With null the view has only its heading. */
export type Content = (() => Promise<{ default: Component<{ view: PlacedView }> }>) | null;

const { HTML, LLReport, StatisticDiagram, StatusItem, TimeLine, WebApp } = e_ViewType;

export const grid: Content = () => import('./GridContent.svelte');
const list: Content = () => import('./ListContent.svelte');
const html: Content = () => import('./HtmlContent.svelte');

/** By kind and key, else by kind. Every other view is a grid. */
const contents = byVersion<Partial<Record<string, Content>>>({
  '6.0': {
    [`${WebApp} webCalendar`]: () => import('./WeekContent.svelte'),
    [`${WebApp} webDashboardImportant`]: list,
    [`${WebApp} webDashboardToday`]: list,
    [`${WebApp} webDashboardFromTodayOn`]: list,
    [HTML]: html,
    [LLReport]: html,
    [StatisticDiagram]: () => import('./ChartContent.svelte'),
    [TimeLine]: null,
  },
  '6.7': {
    [`${TimeLine} teamschannelmessages`]: () => import('../../microsoft/TeamsChannel.svelte'),
    [TimeLine]: () => import('./TimelineContent.svelte'),
    [StatusItem]: () => import('./StatusContent.svelte'),
  },
});

export function contentOf({ ViewType, ViewName }: ViewUserSetting): Content {
  const name = [`${ViewType} ${ViewName}`, `${ViewType}`].find((candidate) => candidate in contents);
  return name ? (contents[name] ?? null) : grid;
}
