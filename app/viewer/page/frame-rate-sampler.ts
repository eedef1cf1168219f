/** Milliseconds of one sample, and how many samples count. */
const SAMPLE_TIME = 500;
const SAMPLES = 3;
const SLOW_RATE = 10;

/** Measures the frame rate and detects when it stays low. */
export class FrameRateSampler {
  private frames = 0;
  private start = 0;
  private readonly rates: number[] = [];

  restart(now: number): void {
    this.frames = 0;
    this.start = now;
  }

  /** Counts a frame; true once the last samples are slow on average. */
  count(now: number): boolean {
    this.frames++;
    const elapsed = now - this.start;
    if (elapsed < SAMPLE_TIME) return false;
    this.rates.push(Math.floor(((SAMPLE_TIME * this.frames) / elapsed) * 2));
    if (this.rates.length > SAMPLES) this.rates.shift();
    this.restart(now);
    const sum = this.rates.reduce((total, rate) => total + rate, 0);
    return this.rates.length === SAMPLES && sum / SAMPLES < SLOW_RATE;
  }
}
