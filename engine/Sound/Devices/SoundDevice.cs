using SDL;
using static SDL.SDL3;

namespace Vantor.Engine;

/// <summary>
/// The mixer's thread, which keeps the speakers' queue filled, and a helper for all that may block: reading streams ahead and
/// opening speakers. Without speakers the mixer goes on by the clock.
/// </summary>
internal sealed class SoundDevice : IDisposable
{
    const int Block = AudioSystem.BlockFrames, UsualQueue = 3 * Block, CarefulQueue = 9 * Block, DeepQueue = AudioSystem.SampleRate * 3 / 10;
    const double StallSeconds = 0.16, BraceSeconds = 0.5, AsleepSeconds = 0.5, DeadSeconds = 4, GoneSeconds = 0.5;
    const double CarefulSeconds = 300, ReopenSeconds = 3, RetrySeconds = 30, RestartSeconds = 1;
    const string NoOutput = "[Sound] There is no sound output. The game plays on, and takes one up when it comes.";

    readonly BlockRenderer renderer;
    readonly float[] block = new float[Block * AudioSystem.Channels];
    readonly Thread mixerThread, helperThread;
    volatile Speakers? speakers, retired;
    volatile bool running = true, prepared, reopenWanted, changed, deepEnough;
    double lastFrameAt, braceUntil, carefulUntil, nextPrepareAt, renderedUntil, lastPutAt, secondsToPrepare = RetrySeconds;

    public SoundDevice(BlockRenderer renderer)
    {
        this.renderer = renderer;
        NoteFrame();
        if (!prepared) Log.Warning(NoOutput);
        mixerThread = new Thread(Mix) { Name = "Sound", IsBackground = true };
        helperThread = new Thread(Help) { Name = "Sound streams", IsBackground = true };
        mixerThread.Start();
        helperThread.Start();
    }

    public int LateBlocks { get; private set; }
    public bool HasSpeakers => speakers != null;

    /// <summary>Once a frame. True when other speakers have been taken up since the last.</summary>
    public bool NoteFrame()
    {
        Volatile.Write(ref lastFrameAt, Time.Real);
        if (!prepared && Time.Real >= nextPrepareAt) (prepared, nextPrepareAt) = (Speakers.Prepare(), Time.Real + secondsToPrepare);
        if (!changed) return false;
        changed = false;
        return true;
    }

    public void Reopen() => reopenWanted = true;

    public void Brace()
    {
        deepEnough = false;
        Volatile.Write(ref braceUntil, Time.Real + BraceSeconds);
        SpinWait.SpinUntil(() => deepEnough || speakers == null, millisecondsTimeout: 100);
    }

    public void Dispose()
    {
        running = false;
        mixerThread.Join();
        helperThread.Join();
        speakers?.Dispose();
        retired?.Dispose();
    }

    void Mix()
    {
        // Linux takes no notice of a Thread's own priority.
        SDL_SetCurrentThreadPriority(SDL_ThreadPriority.SDL_THREAD_PRIORITY_HIGH);
        for (; running; Thread.Sleep(2))
        {
            if (speakers is not { } output) KeepTime();
            else if (reopenWanted || !Feed(output))
            {
                retired = output;
                speakers = null;
                lastPutAt = 0;
            }
        }
    }

    // Some outputs sleep for two seconds before they take their first block. The game's sound goes on meanwhile, unheard.
    // While frames stand still nobody notices a delay, and it is then that long collections of garbage stop this thread too.
    // Where other programs once kept it waiting until the speakers ran dry, they will again, and a small delay is better than a crackle.
    bool Feed(Speakers output)
    {
        double now = Time.Real;
        bool stalled = now - Volatile.Read(ref lastFrameAt) > StallSeconds || now < Volatile.Read(ref braceUntil);
        int queued = output.QueuedFrames;
        if (lastPutAt == 0) lastPutAt = now;
        else if (queued == 0)
        {
            LateBlocks++;
            carefulUntil = now + CarefulSeconds;
        }
        int least = now < carefulUntil ? CarefulQueue : UsualQueue;
        int wanted = stalled ? DeepQueue : Math.Max(least, output.GulpFrames + 2 * Block);
        for (; queued < wanted; queued += Block)
        {
            renderer.Render(block);
            if (!output.Put(block)) return false;
            lastPutAt = renderedUntil = now;
        }
        deepEnough = stalled;
        if (now - lastPutAt > AsleepSeconds) KeepTime();
        return now - lastPutAt < DeadSeconds;
    }

    void KeepTime()
    {
        renderedUntil = Math.Max(renderedUntil, Time.Real - StallSeconds);
        for (; renderedUntil < Time.Real; renderedUntil += Block / (double)AudioSystem.SampleRate) renderer.Render(block);
    }

    // A failed opening is noisy on some systems, so it is tried again seldom, or when an output comes or goes.
    void Help()
    {
        int outputs = 0;
        bool wasHeard = false;
        for (double nextOpenAt = 0, thereAt = 0; running; PageStream.WaitForNext(milliseconds: 20))
        {
            PageStream.ServeAll();
            if (!prepared) continue;
            int known = Speakers.Count;
            bool allGone = known == 0 && outputs > 0;
            if (speakers is { } output)
            {
                wasHeard = true;
                // Now and then the system leaves the sound with headphones that were pulled out. Mostly it moves by itself, without a gap.
                if (output.IsThere) thereAt = Time.Real;
                reopenWanted |= allGone || Time.Real - thereAt > GoneSeconds;
                continue;
            }
            if (Time.Real < nextOpenAt && known == outputs) continue;
            // Some never hear that the service is gone; their output just takes in nothing any more.
            bool hasDied = wasHeard && !reopenWanted;
            retired?.Dispose();
            (retired, reopenWanted, outputs) = (null, false, known);
            Speakers? opened = allGone || hasDied ? null : Speakers.Open();
            if ((allGone || wasHeard) && opened is not { IsThere: true })
            {
                opened?.Dispose();
                wasHeard = false;
                ConnectAnew();
                continue;
            }
            speakers = opened;
            if (speakers == null && nextOpenAt == 0) Log.Warning(NoOutput);
            if (speakers != null && nextOpenAt > 0) changed = true;
            thereAt = Time.Real;
            nextOpenAt = thereAt + (speakers == null ? RetrySeconds : ReopenSeconds);
        }
    }

    // Who was connected to the system's sound service before it restarted never hears of the new one's outputs. Of the old one's, only those
    // go that were played on. The others still seem to be there, and take in the sound or refuse to be opened.
    void ConnectAnew()
    {
        secondsToPrepare = ReopenSeconds;
        nextPrepareAt = Time.Real + RestartSeconds;
        prepared = false;
    }
}
