/*
 * Gathers changes of the story's objects and passes them on in batches. The start of an animation
 * empties both records, object changes fill them by object id, and the next playing event fires
 * those that hold something. A new chapter drops what was gathered and announces the variant of
 * every object instead.
 */
import type { Subscription } from "rxjs";
import type { KestrovaneAnatomyObject, KestrovaneEngine } from "@engine";
import { EngineEvent } from "../engine-event";
import type { EventHub } from "@app/core/events/event-hub";
import type { EngineEventPayloads } from "../engine-event-payloads";

interface ObjectChange {
  object: KestrovaneAnatomyObject;
  property: string;
}

/** Tells the store which objects an animation has shown, hidden or switched to another variant. */
export class TweenTracker {
  private animating = false;
  private shownSetByTween: Record<string, boolean> = {};
  private variant: Record<string, number> = {};
  private readonly subscriptions: Subscription[];

  constructor(
    private readonly engine: KestrovaneEngine,
    private readonly events: EventHub<EngineEventPayloads>,
  ) {
    engine.on("changestory", this.watchObjects);
    engine.on("changechapter", this.startChapter);
    this.subscriptions = [
      events.getEvent(EngineEvent.TimelineAnimatingStart).subscribe(() => this.begin(true)),
      events.getEvent(EngineEvent.TimelinePlaying).subscribe(() => this.announce()),
    ];
  }

  destroy(): void {
    for (const subscription of this.subscriptions) subscription.unsubscribe();
    this.engine.off("changestory", this.watchObjects);
    this.engine.off("changechapter", this.startChapter);
  }

  private get objects(): Iterable<KestrovaneAnatomyObject> {
    return this.engine.story?.anatomySceneGraph.anatomyObjects.values() ?? [];
  }

  /**
   * An arrow function in a field keeps `this` and stays the same reference, which the engine needs
   * to find the listener again in `destroy`.
   */
  private readonly watchObjects = (): void => {
    for (const object of this.objects) object.on<ObjectChange>("change", this.collect);
  };

  private readonly collect = ({ object, property }: ObjectChange): void => {
    // Variants are gathered at any time, visibility only between the start of an animation and the
    // next playing event. Later changes overwrite earlier ones: an object hidden and then shown
    // again leaves one entry, true.
    if (property === "variant") this.variant[object.objectId] = object.variant;
    else if (property === "shown" && this.animating) this.shownSetByTween[object.objectId] = object.shown;
  };

  private begin(animating: boolean): void {
    this.animating = animating;
    this.shownSetByTween = {};
    this.variant = {};
  }

  private announce(): void {
    // Both records are taken before `begin` replaces them, so changes made by a receiver of these
    // events land in the new records, not in those being sent.
    const { shownSetByTween, variant } = this;
    this.begin(false);
    if (!isEmpty(shownSetByTween)) this.events.fireEvent(EngineEvent.TweenVisibilityUpdate, shownSetByTween);
    if (!isEmpty(variant)) this.events.fireEvent(EngineEvent.VariantsUpdate, variant);
  }

  private readonly startChapter = (): void => {
    // What the chapter shows from its start is no animation's doing, and the former chapter's player may still announce.
    this.begin(false);
    const variants = Object.fromEntries([...this.objects].map((object) => [object.objectId, object.variant]));
    this.events.fireEvent(EngineEvent.VariantsUpdate, variants);
  };
}

function isEmpty(record: object): boolean {
  for (const _ in record) return false;
  return true;
}
