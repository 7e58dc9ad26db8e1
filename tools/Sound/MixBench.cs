/*
 * Records the parts of the mix one at a time from a single running race and compares them band by
 * band. Take isolates a part and records it, Heard boils the recording down to one loudness and a
 * level per third octave, and ReportLeast prints the worst case and the average. The race runs on
 * through all takes, so the engine, the songs and the cues are heard at different moments of it.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Bakery.Sound;
using Vantor.Engine.Signal;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// Whether the player hears the engine over every race song and the song over the engine, and the race's cues over both. A sound is heard through another when
/// it is at least as strong in one third octave. Option: --car ID.
/// </summary>
public sealed class MixBench : IBench
{
    /// <summary>
    /// ChorusAt is a share of the song's length: a song of 180 s is started at 72 s.
    /// </summary>
    const float FrameSeconds = 1f / 60f, EngineSeconds = 12f, SongSeconds = 6f, CueSeconds = 1.8f, ChorusAt = 0.4f;

    public string Name => "mix";

    public void Run(Arguments arguments)
    {
        GameLoop.Reset();
        GameStartup.Stages.Run(() => { });
        using var recording = new AudioRecording();
        TestDrive drive = TestDrive.Open(DriveSetup.From(null, arguments) with { Laps = 3 });
        SoundTakes.SetOff(drive, cornerBias: 0f);
        GameLoop.AdvanceFor(4f, FrameSeconds);

        float[][] Take(string part, float seconds, Action begin = null)
        {
            // The second after the isolation lets the part before fade out. Clearing comes last,
            // so that neither that second nor anything older is in the take.
            SoundTakes.Isolate(part);
            GameLoop.AdvanceFor(1f, FrameSeconds);
            begin?.Invoke();
            recording.Clear();
            GameLoop.AdvanceFor(seconds, FrameSeconds);
            return recording.Channels();
        }

        var engine = new Heard("engine", Take("cars", EngineSeconds), Loudness.Mean);
        List<Heard> songs = [];
        foreach (RadioSongDefinition song in RadioSettings.LoadDefault().raceSongs)
        {
            // Started before Take, so one second of the song has already passed when its recording
            // begins.
            RadioController.Instance.StartSong(song, 0f, 0f, (int)(song.Clip.Samples * ChorusAt));
            songs.Add(new(song.Id, Take("music", SongSeconds), Loudness.Mean));
        }
        List<Heard> cues = [];
        // The race's cues are told by their names alone, so a new one is measured only if it
        // begins with Race or Drift.
        foreach (UICue cue in Enum.GetValues<UICue>().Where(cue => $"{cue}".StartsWith("Race") || $"{cue}".StartsWith("Drift")))
            cues.Add(new($"{cue}", Take("cues", CueSeconds, () => UIAudio.Play(cue)), Loudness.Burst));

        Bench.Report("mix, the player's engine", engine.Lufs, "LUFS");
        ReportLeast("mix, engine over a song", songs.Select(song => (song.Name, engine.Lufs - song.Lufs)));
        ReportLeast("mix, engine over a song, best third octave", songs.Select(song => (song.Name, engine.Over(song))));
        ReportLeast("mix, song over the engine, best third octave", songs.Select(song => (song.Name, song.Over(engine))));
        ReportLeast("mix, cue over the engine, best third octave", cues.Select(cue => (cue.Name, cue.Over(engine))));
        // For each cue the song that covers it most is the one that counts.
        ReportLeast("mix, cue over any song, best third octave", cues.Select(cue => (cue.Name, songs.Min(song => cue.Over(song)))));
        ReportLeast("mix, cue over engine and song, best third octave",
            cues.Select(cue => (cue.Name, songs.Min(song => cue.Over(engine, song)))));
    }

    static void ReportLeast(string what, IEnumerable<(string Name, float Db)> cases)
    {
        // Fails on an empty list, since there is then no least case.
        var (name, least) = cases.MinBy(one => one.Db);
        Bench.Report(what, least, $"dB at least ({name}); {cases.Average(one => one.Db):0.0} on average");
    }

    /// <summary>A part of the mix by itself, as loud as it comes out of the speakers.</summary>
    sealed class Heard(string name, float[][] sound, Func<float[][], float> measure)
    {
        /// <summary>
        /// Bands come from the first channel only, and each is measured by itself with the same
        /// measure as the whole.
        /// </summary>
        readonly float[] thirds = [.. Measure.Bands(sound[0]).Select(band => measure([band]))];

        public string Name => name;
        public float Lufs { get; } = measure(sound);

        /// <summary>
        /// The others are added as powers, not as decibels: two at -30 dB make about -27 dB, so an
        /// own level of -25 dB stands 2 dB above them. The best band decides, and a result of zero
        /// or more means that the sound is heard.
        /// </summary>
        public float Over(params Heard[] others) =>
            thirds.Select((own, n) => own - Dsp.PowerDb(others.Sum(other => Math.Pow(10, other.thirds[n] / 10)))).Max();
    }
}
