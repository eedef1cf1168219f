/*
 * Asks the web service whether a message of a given type is due and reshapes the reply into a
 * `UserMessageAnswer`. A type found in the session cache is answered without a request. A reply
 * that needs no display joins that cache, while one to be shown doesn't, so the next call asks the
 * service again. Reporting a message as seen posts its `messageSeenId` and leaves the cache alone.
 */
import type { UserMessageAnswer } from "../records/user-message-answer";
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import type { Organization } from "../records/team.records";
import { UserAlert, type UserMessage } from "../records/auth.records";
import { type Observable, map, of, tap } from "rxjs";
import { SessionStorageKey } from "../storage/storage-keys";
import { StorageService } from "../storage/storage.service";

interface MessageReply extends UserMessage {
  message_seen_id: string | number;
  show_alert: boolean;
  join_organization?: Organization;
  tour_version?: string;
}

/** Requests the one-time messages for the user. Answers that need no display are cached in session storage. */
@Injectable({ providedIn: "root" })
export class UserMessageService {
  private readonly http = inject(HttpClient);
  private readonly storage = inject(StorageService);

  /**
   * The cache is looked up by type alone, so an answer stored under one `mode` also serves the
   * others. Passing false for `cacheAllowed` skips only the lookup; the reply may still be stored.
   */
  getUserMessage(type: UserAlert | string, mode = "", cacheAllowed = true): Observable<UserMessageAnswer> {
    const known = cacheAllowed ? this.getCachedMessage(type) : undefined;
    if (known) return of(known);
    return this.http.get<MessageReply>("/ws/user/message", { params: { version: 2, type, mode } }).pipe(
      map((reply) => ({
        messageSeenId: reply.message_seen_id,
        messageType: type,
        showUserAlert: reply.show_alert,
        messageData: readData(type, reply),
      })),
      tap((answer) => {
        if (!answer.showUserAlert) this.addCachedMessage(answer);
      }),
    );
  }

  setUserMessageViewed(messageSeenId: string | number): Observable<unknown> {
    return this.sendMessage({ version: 2, message_seen_id: messageSeenId });
  }

  sendMessage(body: unknown): Observable<unknown> {
    return this.http.post("/ws/user/message", body);
  }

  getCachedMessage(type: UserAlert | string): UserMessageAnswer | undefined {
    return this.getCachedMessages().find((answer) => answer.messageType === type);
  }

  /**
   * Anything stored that isn't an array counts as an empty cache, so `find` and the spread below
   * can't fail on it.
   */
  getCachedMessages(): UserMessageAnswer[] {
    const stored = this.storage.getSessionItem<UserMessageAnswer[]>(SessionStorageKey.UserMessagesSeen);
    return Array.isArray(stored) ? stored : [];
  }

  /**
   * The first answer of a type stays; later ones are dropped.
   */
  addCachedMessage(answer: UserMessageAnswer): void {
    if (this.getCachedMessage(answer.messageType)) return;
    this.storage.setSessionItem(SessionStorageKey.UserMessagesSeen, [...this.getCachedMessages(), answer]);
  }
}

/**
 * Picks the reply fields that belong to the type; an unlisted type gets no data.
 */
function readData(type: string, reply: MessageReply): UserMessageAnswer["messageData"] {
  switch (type) {
    case UserAlert.DomainAlert:
      return reply.join_organization;
    case UserAlert.WelcomeTour:
      return reply.tour_version;
    case UserAlert.CompleteProfileAlert:
      return { is_new_user: reply.is_new_user, is_team_user: reply.is_team_user };
    default:
      return undefined;
  }
}
