import { BehaviorSubject, type Observable } from "rxjs";

const models = new BehaviorSubject<readonly string[]>([]);

/** The ids of the models that the phone app keeps on the device, now and after every change. */
export const getOfflineModelIDs = (): Observable<readonly string[]> => models.asObservable();

export const getOfflineModelIDList = (): readonly string[] => models.value;

/** Called by the app's shell alone. */
export const setOfflineModelIDs = (ids: readonly string[]): void => models.next(ids);
