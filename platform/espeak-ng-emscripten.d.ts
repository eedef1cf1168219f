declare module "@echogarden/espeak-ng-emscripten" {
  interface Voice {
    /** Folder and file of the voice, such as "roa/es-419". */
    identifier: string;
    languages: { name: string }[];
  }

  interface Speaker {
    list_voices(): Voice[];
    /** Returns 0 if there is such a voice. */
    set_voice(fileName: string): number;
    set_rate(wordsPerMinute: number): void;
    /** Calls back with each piece of the sound: 22,050 samples a second. */
    synthesize(text: string, onPiece: (samples: Int16Array | null) => void): void;
  }

  export default function createSpeaker(): Promise<{ eSpeakNGWorker: new () => Speaker }>;
}
