import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import type { Observable } from "rxjs";

export interface VideoUrls {
  urls: {
    /** Where the file itself is sent with PUT. */
    upload_url: string;
    download_url: string;
  };
}

interface AudioPlayer {
  unload(): void;
}

@Injectable({ providedIn: "root" })
export class MediaService {
  private readonly http = inject(HttpClient);
  private readonly audioPlayers = new Map<string, AudioPlayer>();

  getVideoUrls(filename: string): Observable<VideoUrls> {
    return this.http.post<VideoUrls>("/ws/mc/video/upload/authorize", { filename });
  }

  removeAudioPlayer(id: string): void {
    this.audioPlayers.get(id)?.unload();
    this.audioPlayers.delete(id);
  }
}
