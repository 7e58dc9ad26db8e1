/*
 * Loads engine packs by name, counts their users and lets go of each with its last user. Acquire
 * queues a new pack; Pump hands one at a time to the loader thread through s_jobs and later has
 * Finish take the result from the job's Opened task. The dictionary, the waiting list and the
 * counts are used without a lock, so Acquire, Release, Pump and Describe belong on one thread.
 */
using System.Collections.Concurrent;
using Vantor.Audio.Synth;

namespace Vantor.Audio;

/// <summary>The open engine packs. Cars with one engine share its pack, and a thread of its own opens them one at a time.</summary>
public static class SoundCorePackStore
{
    public const int StateQueued = 0, StateLoading = 1, StateReady = 2, StateFailed = 3;

    static readonly Dictionary<string, Pack> s_packs = [];
    static readonly List<Pack> s_waiting = [];
    static readonly BlockingCollection<Job> s_jobs = [];
    /// <summary>
    /// The one job in flight, or null when the loader has nothing to do. Pump starts no further
    /// pack while it is unfinished.
    /// </summary>
    static Job? s_job;
    static Thread s_thread;

    public sealed class Pack(string name)
    {
        public string Name => name;
        public EnginePack? Handle { get; internal set; }
        public int State { get; internal set; }
        public int Refs { get; internal set; }

        /// <summary>Why it failed.</summary>
        public string Reason { get; internal set; }

        public int MemoryKb => Handle?.MemoryKb ?? 0;
        public bool Ready => State == StateReady;
        public bool Failed => State == StateFailed;
    }

    public static Pack Acquire(string name)
    {
        // A failed pack stays in the dictionary while anyone holds it, so acquiring it again
        // returns the same failure. A new attempt needs every holder to release it first.
        if (!s_packs.TryGetValue(name, out Pack? pack)) s_waiting.Add(pack = s_packs[name] = new Pack(name));
        pack.Refs++;
        Pump();
        return pack;
    }

    public static void Release(Pack? pack)
    {
        // A pack released while the loader has it is not called back: its job runs on, and Finish
        // sees the count of zero and discards the result.
        if (pack == null || --pack.Refs > 0) return;
        s_packs.Remove(pack.Name);
        s_waiting.Remove(pack);
        pack.Handle = null;
    }

    /// <summary>Takes up what the loader has finished and gives it the next pack. Whoever waits for a pack calls it every frame.</summary>
    public static void Pump()
    {
        if (s_job != null)
        {
            // Frames that are stepped by hand run far ahead of the clock, and a recording would begin with silence.
            if (!s_job.Opened.Task.IsCompleted && AudioSystem.IsRealTime) return;
            // Blocks until the loader is done if the task is still open, which happens only when
            // frames do not run in real time.
            Finish(s_job);
            s_job = null;
        }
        if (s_waiting is not [var next, ..]) return;
        s_waiting.RemoveAt(0);
        Start(next);
    }

    /// <summary>A line for each pack, and one for them all.</summary>
    public static void Describe(List<string> lines)
    {
        foreach (Pack pack in s_packs.Values)
        {
            string state = pack.Ready ? "ready" : pack.Failed ? "failed: " + pack.Reason : "loading";
            lines.Add($"pack {pack.Name}: {state}, {pack.Refs} car(s), {Megabytes(pack.MemoryKb)}");
        }
        lines.Add($"{s_packs.Count} pack(s) open, {Megabytes(s_packs.Values.Sum(pack => pack.MemoryKb))}");
    }

    static string Megabytes(int kilobytes) => $"{kilobytes / 1024f:0.0} MB";

    static void Start(Pack pack)
    {
        // The asset is loaded on the caller's thread, and only the decoding goes to the loader. If
        // it is missing no job is made, so the next Pump moves on to the next pack.
        if (Assets.Load<DataAsset>("EngineSound/" + pack.Name) is not { } image)
        {
            Fail(pack, $"engine pack {pack.Name} not found");
            return;
        }
        pack.State = StateLoading;
        s_jobs.Add(s_job = new Job(pack, image, new()));
        if (s_thread != null) return;
        s_thread = new Thread(OpenPacks) { Name = "SoundCorePacks", IsBackground = true };
        s_thread.Start();
    }

    static void OpenPacks()
    {
        // Waits while the queue is empty, so one thread serves every later pack. As a background
        // thread it does not keep the process alive.
        foreach (Job next in s_jobs.GetConsumingEnumerable())
        {
            try
            {
                next.Opened.SetResult(EnginePack.Open(next.Image.Bytes));
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"engine pack {next.Pack.Name}");
                // A result must be set even on failure, or Pump would wait for this job for good
                // and open no later pack.
                next.Opened.SetResult(null);
            }
        }
    }

    static void Finish(Job done)
    {
        Pack pack = done.Pack;
        EnginePack? opened = done.Opened.Task.Result;
        if (opened == null) Fail(pack, Diagnose(pack.Name, done.Image));
        else if (pack.Refs <= 0) Fail(pack, "released");
        else (pack.Handle, pack.State) = (opened, StateReady);
    }

    static string Diagnose(string name, DataAsset image)
    {
        int format = EnginePack.FormatOf(image.Bytes);
        return format == SoundCoreNative.PackVersion
            ? $"engine pack {name} did not decode (damaged)"
            : $"engine pack {name} is format {format}, the core reads {SoundCoreNative.PackVersion}";
    }

    static void Fail(Pack pack, string reason) => (pack.Reason, pack.State) = (reason, StateFailed);

    sealed record Job(Pack Pack, DataAsset Image, TaskCompletionSource<EnginePack?> Opened);
}
