/** Two timelines that scroll together, and between which a bar can be dragged. */
import type { Drag, DragPoint } from '../../ui';
import type { MultiTimelineEntry } from './entry';

export interface DragReport {
  entry: MultiTimelineEntry;
  point: DragPoint;
  /** False: the drag began in the connected timeline. */
  isOwn: boolean;
  /** The entry whose band in the side column lies level with the pointer. */
  sideEntry: MultiTimelineEntry | undefined;
}

/** What a timeline needs of the one that it is connected with. */
export interface ConnectedTimeline {
  follow(scrollLeft: number, dayWidth: number | undefined): void;
  /** Tells its host, if the pointer is over it. */
  reportDrag(step: 'move' | 'drop', drag: Omit<DragReport, 'sideEntry'>): void;
}

/** The timelines move nothing: what a drop means is their hosts' business. */
export function dragBetween(
  entry: MultiTimelineEntry,
  reportOwn: ConnectedTimeline['reportDrag'],
  other: ConnectedTimeline | undefined,
): Drag {
  const tell = (step: 'move' | 'drop') => (point: DragPoint) => {
    reportOwn(step, { entry, point, isOwn: true });
    other?.reportDrag(step, { entry, point, isOwn: false });
  };
  return { move: tell('move'), drop: tell('drop') };
}
