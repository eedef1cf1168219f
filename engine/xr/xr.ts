/*
 * Runs the life of the sessions of one XR mode, from the support test to the end of a session. The
 * constructor starts the test, and `enter` waits for it before it asks for a session. Callers that
 * enter at the same time share one request. The session's own end event, whoever caused it, resets
 * the state and leads to "exit".
 */
import { EventEmitter } from "../core/event-emitter";

const DEFAULT_SESSION: XRSessionInit = { optionalFeatures: ["local-floor"] };

/**
 * The sessions of one XR mode. Events: "enable" and "disable" after every support test, "enter" (session),
 * "exit" (last session), "devicechange".
 */
export class XR extends EventEmitter {
  session: XRSession | undefined;
  /** The session entered last, also after its end. */
  lastSession: XRSession | undefined;
  /**
   * False until the first test completes, which is why `enter` awaits the test before it reads
   * this.
   */
  supported = false;
  presenting = false;
  /**
   * Stays set while a session is being requested or is under way, and is cleared on failure, on
   * exit and at the end.
   */
  private request: Promise<XRSession> | undefined;
  private destroyed = false;
  private supportTest: Promise<void> | undefined;
  /**
   * The `typeof` test allows construction where there is no `navigator`, such as on a server.
   */
  private readonly system: XRSystem | undefined = typeof navigator === "undefined" ? undefined : navigator.xr;

  constructor(
    readonly sessionMode: XRSessionMode,
    private readonly sessionOptions: XRSessionInit = DEFAULT_SESSION,
  ) {
    super();
    if (this.system?.isSessionSupported) {
      this.system.addEventListener("devicechange", this.onDeviceChange);
      this.supportTest = this.testSupport(this.system);
    } else {
      this.system = undefined;
      // Deferred, so that the caller can add its listeners first.
      setTimeout(() => this.emit("disable"), 10);
    }
  }

  /** The session under way, or a new one. */
  async enter(): Promise<XRSession> {
    const { system } = this;
    await this.supportTest;
    if (!system || !this.supported) throw new Error(`XR Session mode '${this.sessionMode}' Not Supported`);
    // Nothing is awaited between this test and the assignment, so two callers can't both start a
    // session.
    this.request ??= this.startSession(system);
    return this.request;
  }

  async exit(): Promise<void> {
    const { session } = this;
    // Cleared before the end is awaited, so that `enter` can already ask for a new session.
    // `presenting` stays true until the end event.
    this.session = undefined;
    this.request = undefined;
    await session?.end();
  }

  override destroy(): void {
    this.destroyed = true;
    // `end` rejects for a session that is already over, and nobody awaits it here.
    this.exit().catch(() => {});
    this.system?.removeEventListener("devicechange", this.onDeviceChange);
    super.destroy();
  }

  private async startSession(system: XRSystem): Promise<XRSession> {
    let session: XRSession;
    try {
      session = await system.requestSession(this.sessionMode, this.sessionOptions);
    } catch (error) {
      // Otherwise later calls would get the same rejected promise and could never try again.
      this.request = undefined;
      throw error;
    }
    // The request can outlast this object, for instance while the user is being asked for
    // permission.
    if (this.destroyed) {
      void session.end();
      throw new Error(`XR Session mode '${this.sessionMode}' was closed before its session began`);
    }
    // The state is complete before "enter" is emitted, as listeners may read it.
    this.session = session;
    this.lastSession = session;
    this.presenting = true;
    session.addEventListener("end", () => this.onEnd(session), { once: true });
    this.emit("enter", session);
    return session;
  }

  private onEnd(session: XRSession): void {
    // A session may have followed the one that ends.
    if (session !== this.lastSession) return;
    this.session = undefined;
    this.request = undefined;
    this.presenting = false;
    this.emit("exit", session);
  }

  private async testSupport(system: XRSystem): Promise<void> {
    // A test that fails counts as no support.
    const supported = await system.isSessionSupported(this.sessionMode).catch(() => false);
    if (this.destroyed) return;
    this.supported = supported;
    this.emit(supported ? "enable" : "disable");
  }

  private readonly onDeviceChange = (): void => {
    this.emit("devicechange");
    // Replaces the promise, so that an `enter` from now on waits for the new answer.
    if (this.system) this.supportTest = this.testSupport(this.system);
  };
}
