/** As `Promise.withResolvers`, which Safari has only since 17.4 and Firefox since 121. */
export function createDeferred<T>(): PromiseWithResolvers<T> {
  const deferred = {} as PromiseWithResolvers<T>;
  deferred.promise = new Promise<T>((resolve, reject) => Object.assign(deferred, { resolve, reject }));
  return deferred;
}
