import { Injectable } from "@angular/core";

@Injectable({ providedIn: "root" })
export class NumberService {
  /** Halves go toward positive infinity. */
  roundNumber(value: number, digits: number): number {
    const scale = 10 ** digits;
    return Math.round(value * scale) / scale;
  }

  /** A shallow copy whose own numbers are rounded. */
  roundModel<T extends object>(model: T, digits: number): T {
    const rounded = Object.entries(model).map(([field, value]) => [
      field,
      typeof value === "number" ? this.roundNumber(value, digits) : value,
    ]);
    return Object.fromEntries(rounded) as T;
  }
}
