/*
 * Makes two separate measurements, each after a fresh start of the game. The first steps a race
 * with fixed frames as fast as it can and reads the mixer's own clock. The second opens the real
 * audio device and keeps pace with real time, because blocks can only come late when the speakers
 * ask for them.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>What a race of eight cars with music costs the mixer, and whether the speakers run dry while a level loads.</summary>
public sealed class SoundBench : IBench
{
    const float FrameSeconds = 1f / 60f, Seconds = 30f;

    public string Name => "sound";

    public void Run(Arguments arguments)
    {
        MeasureRace();
        MeasureLoading();
    }

    static void MeasureRace()
    {
        StartAfresh();
        using var recording = new AudioRecording();
        // Seven rivals and the player's car make the eight.
        TestDrive.Open(DriveSetup.From(null, new Arguments()) with { Rivals = 7 }).StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(Seconds / 2f, FrameSeconds);
        // The start of the race is thrown away, so the figures below cover just the Seconds that
        // follow.
        recording.Clear();
        GameLoop.AdvanceFor(Seconds, FrameSeconds);
        // A share of the time played: 0.6 s of mixing in 30 s is 2 % of a core.
        Bench.Report("sound, eight cars and music: mixer", 100 * recording.MixingTime.TotalSeconds / Seconds, "% of a core");
        Bench.Report("sound, eight cars and music: allocated", recording.AllocatedBytes, "bytes");

        AudioClip[] clips =
            [.. Assets.LoadAll<AudioClip>("Sounds").Concat(Assets.LoadAll<AudioClip>("Music")).Where(clip => !clip.IsStreamed)];
        // Two bytes for each sample of each channel, so 1,048,576 stereo samples are 4 MB.
        // Streamed clips were left out above.
        static double Megabytes(IEnumerable<AudioClip> some) => some.Sum(clip => 2.0 * clip.Samples * clip.Channels) / (1 << 20);
        Bench.Report("sound, clips in memory in that race", Megabytes(clips.Where(clip => clip.LoadState == AudioLoadState.Loaded)), "MB");
        Bench.Report("sound, if every clip were in memory", Megabytes(clips), "MB");

        List<string> packs = [];
        SoundCorePackStore.Describe(packs);
        packs.ForEach(Console.WriteLine);
    }

    // On a machine without speakers, set SDL_AUDIODRIVER=dummy.
    static void MeasureLoading()
    {
        StartAfresh();
        AudioSystem.OpenDevice();
        // A quiet second before the load, so that the device is already running when the level is
        // opened.
        RunInRealTime(1f);
        TestDrive.Open(DriveSetup.From("akebi-s1", new Arguments())).StartAutopilot(cornerBias: 0f);
        RunInRealTime(2f);
        Assets.UnloadUnused();
        RunInRealTime(1f);
        // Without speakers nothing asks for blocks in time, so no figure is given.
        if (AudioSystem.HasSpeakers) Bench.Report("sound, late blocks over a load and a collection", AudioSystem.LateBlocks, "");
        AudioSystem.CloseDevice();
    }

    static void StartAfresh()
    {
        GameLoop.Reset();
        GameStartup.Stages.Run(() => { });
    }

    static void RunInRealTime(float seconds)
    {
        // Sleeps about a frame between steps, and the real clock decides the end, however long a
        // single step took.
        for (double end = Time.Real + seconds; Time.Real < end; Thread.Sleep(TimeSpan.FromSeconds(FrameSeconds)))
            GameLoop.Advance(FrameSeconds);
    }
}
