/*
 * Checks what the audio mixer puts out: levels, timing, clicks, pauses, limiting and streaming.
 * Most tests set up sources, step GameLoop and measure the samples caught by recording, which
 * lives as long as the test and is disposed before the base scene. Small helpers make sine waves
 * and boil a channel down to its peak, its largest step or its number of cycles. Some tests go
 * below that level and drive the renderer, a Playhead or a Reverb directly, and the device tests
 * let real time pass until a source ends.
 */
using Vantor.Engine.Signal;

namespace Vantor.Tests;

public class MixerTests : SceneTest
{
    const int Rate = AudioSystem.SampleRate;

    readonly AudioRecording recording;

    public MixerTests() => recording = new AudioRecording();

    public override void Dispose()
    {
        recording.Dispose();
        base.Dispose();
    }

    static float[] Sine(float hz, float seconds, float level = 0.5f, int rate = Rate) =>
        [.. Enumerable.Range(0, (int)(seconds * rate)).Select(i => level * (float)Math.Sin(Math.Tau * hz * i / rate))];

    /// <summary>
    /// The clip lasts one second, so any whole number of hertz fills it with full cycles and the
    /// loop joins without a jump. That keeps LargestStep free of clicks that come from the clip
    /// itself.
    /// </summary>
    static AudioSource Looping(float hz = 100f, float level = 0.5f) => new Node("Source")
        .Add(new AudioSource { Clip = AudioClip.Create("sine", Rate, Sine(hz, 1f, level)), Loop = true, PlayOnEnable = true });

    static float Peak(float[] samples) => samples.Max(Math.Abs);
    /// <summary>
    /// A click shows as a jump between neighbouring samples. For scale, a 100 Hz sine of level 0.5
    /// at 48000 samples a second moves by at most 0.5 * 2π * 100 / 48000, about 0.0065.
    /// </summary>
    static float LargestStep(float[] samples) => samples.Zip(samples[1..], (a, b) => Math.Abs(a - b)).Max();
    /// <summary>
    /// Counts rises from below zero to zero or above, one per cycle. A sample of exactly 0 counts
    /// as the end of a rise and not as the start of another.
    /// </summary>
    static int Cycles(float[] samples) => samples.Zip(samples[1..], (a, b) => a < 0f && b >= 0f).Count(rises => rises);

    /// <summary>
    /// Runs 0.1 seconds and throws them away, so that starts, fades and pauses have settled, then
    /// returns what is heard in the given time alone.
    /// </summary>
    float[][] Next(float seconds)
    {
        GameLoop.AdvanceFor(0.1f);
        recording.Clear();
        GameLoop.AdvanceFor(seconds);
        return recording.Channels();
    }

    [Theory]
    [InlineData(48000, 1f, 400)]
    [InlineData(48000, 1.5f, 600)]
    [InlineData(16000, 0.5f, 200)]
    public void AClipSoundsAtItsOwnRateTimesThePitch(int rate, float pitch, int cycles)
    {
        AudioClip clip = AudioClip.Create("sine", rate, Sine(400f, 0.25f, rate: rate));
        new Node("Source").Add(new AudioSource { Clip = clip, Loop = true, Pitch = pitch, Pan = 1f, PlayOnEnable = true });
        float[][] heard = Next(1f);
        // The heard pitch must depend on the clip's rate and Pitch, not on the mixer's rate: 400
        // Hz at pitch 1.5 gives 600 cycles in the second recorded, with 588 to 612 allowed.
        Assert.InRange(Cycles(heard[1]), cycles * 0.98, cycles * 1.02);
        Assert.Equal(0.5f, Peak(heard[1]), 0.01f);
        Assert.Equal(0f, Peak(heard[0]), 1e-4f);
    }

    [Fact]
    public void ScheduledStartsFallOnTheirSample()
    {
        var source = new Node("Source").Add(new AudioSource { Clip = AudioClip.Create("tick", Rate, [0.25f, 0f, 0f]) });
        source.PlayScheduled(1000.0 / Rate);
        Assert.True(source.IsPlaying);
        GameLoop.AdvanceFor(0.1f);
        const int LimiterDelay = Rate / 200;
        // The limiter hands samples on Rate / 200 later, so the tick due at sample 1000 is found
        // that much further on. The threshold of 0.2 lies just under the tick's 0.25.
        Assert.Equal(1000 + LimiterDelay, Array.FindIndex(recording.Channels()[0], sample => sample > 0.2f));
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void WhatEndsAFrameAfterThePauseIsNotHeardAgain()
    {
        AudioSource source = Looping();
        GameLoop.AdvanceFor(0.1f);
        AudioListener.Paused = true;
        Assert.Equal(0f, Peak(Next(0.1f)[0]), 1e-4f);
        AudioListener.Paused = false;
        // Next cleared the recording while the pause held, so the last peak also covers this
        // single frame between the end of the pause and Stop.
        GameLoop.Advance();
        source.Stop();
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal(0f, Peak(recording.Channels()[0]), 1e-4f);
    }

    [Fact]
    public void WhatAFilterMakesDoesNotClickAsItBegins()
    {
        var engine = new Node("Engine");
        engine.Add<Steady>();
        engine.Add<AudioSource>().Play();
        GameLoop.AdvanceFor(0.1f);
        // Steady puts out a constant 0.5, which would jump by 0.5 if it began at once. The lower
        // bound proves that something was heard at all.
        Assert.InRange(LargestStep(recording.Channels()[0]), 0.001f, 0.01f);
    }

    [Fact]
    public void NothingThatIsDoneToASourceClicksOrAllocatesOnTheMixersThread()
    {
        AudioSource source = Looping();
        var lowPass = source.Node.Add<AudioLowPassFilter>();
        // The deeds run in this order on one source. Most are undone by a later one, so that the
        // next has a sounding source to act on, and Destroy has to come last.
        Action[] deeds =
        [
            () => source.Volume = 0.1f, () => source.Volume = 1f, () => source.Pan = -1f, () => source.Pan = 0f, () => source.Pitch = 2f,
            () => source.Pitch = float.NaN, source.Pause, source.Resume, () => source.TimeSamples = 120, () => lowPass.Cutoff = 200f,
            () => lowPass.Cutoff = float.NaN, () => lowPass.Cutoff = 22000f, () => AudioListener.Paused = true,
            () => AudioListener.Paused = false, source.Stop, source.Play, () => source.Mute = true, () => source.Mute = false,
            source.Node.Destroy,
        ];
        Next(0.1f);
        foreach (Action deed in deeds)
        {
            deed();
            GameLoop.AdvanceFor(0.06f);
        }
        // At pitch 2 the sine itself steps by about 0.013 at 48000 samples a second. The upper
        // bound leaves room for that and for fades, but not for a cut in mid-wave.
        Assert.InRange(LargestStep(recording.Channels()[0]), 0.005f, 0.03f);
        Assert.Equal(0, recording.AllocatedBytes);
    }

    [Fact]
    public void TheGlobalPauseHoldsItsPlaceAndSparesThoseWhoIgnoreIt()
    {
        // Panned hard left and hard right, each source has a channel to itself, so the two can be
        // told apart in one recording.
        AudioSource held = Looping(), free = Looping();
        (held.Pan, free.Pan, free.IgnoreListenerPause) = (-1f, 1f, true);
        AudioListener.Paused = true;
        Next(0.1f);
        // Read after the pause has settled: the position must then stay put for 0.2 seconds while
        // IsPlaying remains true.
        int place = held.TimeSamples;
        float[][] heard = Next(0.2f);
        Assert.Equal((place, true), (held.TimeSamples, held.IsPlaying));
        Assert.True(Peak(heard[0]) < 1e-4f && Peak(heard[1]) > 0.4f);

        // A pause of the whole application goes further and silences the source that ignores the
        // listener's pause too.
        Application.SetPaused(true);
        Next(0.1f);
        Assert.InRange(Peak(Next(0.2f)[1]), 0f, 1e-4f);
        Application.SetPaused(false);
    }

    // The mixer's own thread does not wait for the frame in which the game finds itself paused.
    [Fact]
    public void AWindowThatComesBackIsSilentUntilItsFirstFrame()
    {
        Looping();
        Next(0.1f);
        float[] block = new float[AudioSystem.BlockFrames * AudioSystem.Channels];
        // Renders straight from the mixer with no game frame in between. Each block overwrites the
        // last, so the peak is that of the third, after fades and the limiter's delay have had two
        // blocks to pass.
        float PeakOfNextBlock()
        {
            for (int blocks = 0; blocks < 3; blocks++) AudioSystem.Renderer.Render(block);
            return Peak(block);
        }
        Application.SetPaused(true);
        Assert.Equal(0f, PeakOfNextBlock(), 1e-4f);
        Application.SetPaused(false);
        // The application is running again, but no frame has been; the sound may come back after
        // the Advance below.
        Assert.Equal(0f, PeakOfNextBlock(), 1e-4f);
        GameLoop.Advance();
        Assert.InRange(PeakOfNextBlock(), 0.4f, 0.6f);
    }

    [Fact]
    public void NothingPassesTheLimiterNotEvenAFilterGoneWrong()
    {
        // Each loop has its own frequency, 100 to 219 Hz, and a level of 0.9, so that their sum
        // goes far beyond full scale.
        for (int i = 0; i < 120; i++) Looping(100f + i, 0.9f);
        AudioSource broken = Looping();
        broken.Priority = 0;
        broken.Node.Add<Poison>();
        GameLoop.AdvanceFor(0.3f);
        // The lower bound shows that the other sources still sound while one feeds NaN into the
        // mix; the upper one is the limiter's ceiling with a little room for rounding.
        Assert.InRange(Peak(recording.Channels()[0]), 0.7f, Dsp.Gain(Limiter.CeilingDb) + 0.001f);
        Assert.True(broken.IsPlaying);
    }

    [Fact]
    public void ASpatialSourceIsHeardFromItsSideAndFadesWithDistance()
    {
        new Node("Ears").Add<AudioListener>();
        AudioSource source = Looping();
        (source.Spatial, source.MaxDistance, source.Node.Position) = (true, 100f, new Vector3(50f, 0f, 0f));
        float[][] heard = Next(0.1f);
        // At 50 of a MaxDistance of 100 the level of 0.5 is halved to 0.25 in the near ear, and
        // the far ear gets about half of that at most.
        Assert.Equal(0.25f, Peak(heard[1]), 0.01f);
        Assert.True(Peak(heard[0]) < 0.13f);
    }

    [Theory]
    [InlineData(2.2f, 3200f)]
    [InlineData(0.55f, 5000f)]
    public void TheReverbDiesAwayInItsRoomsTime(float seconds, float dampHz)
    {
        var (reverb, band) = (new Reverb(Rate), new Filter());
        reverb.Set(new Room(seconds, dampHz, 130f, 1f, 0f, 0f, 0f));
        band.Tune(500f, 2f, Rate);
        // Feeds a single 1 and then silence, and keeps the band around 500 Hz. Both reverb and
        // filter carry state from step to step, so the samples must be made in order.
        float[] tail = [.. Enumerable.Range(0, 2 * Rate).Select(i => band.Band(reverb.Step(i == 0 ? 1f : 0f).Left))];
        float DbAt(float share) => Dsp.PowerDb(Dsp.Power(tail.AsSpan((int)(share * seconds * Rate), 8192)));
        // From 0.2 to 0.7 is half the room's time, in which a decay of 60 dB over the whole time
        // falls by 30. An exact decay gives 1, and a drop of 40 dB gives 0.75.
        Assert.InRange(30f / (DbAt(0.2f) - DbAt(0.7f)), 0.7f, 1.1f);
    }

    [Fact]
    public void AStreamedClipPlaysFromAnExactSampleAndSurvivesACutFile()
    {
        // The wave swells from nothing to full level, so no two cycles are alike and a start that
        // is off by whole cycles is noticed.
        float[] wave = [.. Sine(220f, 3f).Select((sample, i) => sample * i / (3f * Rate))];
        WriteContent("keep.txt", "");
        AudioClip.WriteStreamed(new ContentJob("Tune.song", ScratchContent, ScratchContent), "Tune", wave, wave);
        var source = new Node("Source").Add(new AudioSource { Clip = Assets.Load<AudioClip>("Tune"), TimeSamples = 30001 });
        source.Play();
        GameLoop.AdvanceFor(2f);
        // Dropping the limiter's delay lines the two up: heard[i] belongs to wave[30001 + i].
        float[] heard = recording.Channels()[0][(Rate / 200)..];
        Assert.All(Enumerable.Range(1, 90).Select(n => n * 1000), i => Assert.Equal(wave[30001 + i], heard[i], 0.002f));

        source.Stop();
        File.WriteAllBytes(Path.Combine(ScratchContent, "Tune.pages"), new byte[100]);
        source.Play();
        // 3.2 seconds outlast the three-second clip, so the source must run silently to its end
        // and not hang on the pages it cannot read.
        Assert.Equal(0f, Peak(Next(3.2f)[0]));
        Assert.False(source.IsPlaying);
        Assert.Single(Warnings);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(AudioSystem.BlockFrames, AudioSystem.BlockFrames)]
    public void ASoundThatWaitsForTheDiskLosesNothingUnlessItKeepsToItsMoment(int startsAt, int lost)
    {
        var reader = new SlowReader();
        var head = new Playhead();
        head.Begin(reader, AudioClip.Create("ramp", Rate, new float[Rate]), firstFrame: 0, startsAt);
        float[] pairs = new float[2 * AudioSystem.BlockFrames], window = new float[16 * AudioSystem.BlockFrames];
        head.Mix(pairs, clock: startsAt, pitch: 1f, loop: false, window);
        Assert.Equal(0f, Peak(pairs));
        reader.IsReady = true;
        head.Mix(pairs, clock: startsAt + AudioSystem.BlockFrames, pitch: 1f, loop: false, window);
        // The reader was not ready for the first block. A sound that starts at 0 waits and ends
        // this block on frame BlockFrames - 1; one tied to a later moment skips what it missed and
        // ends on 2 * BlockFrames - 1.
        Assert.Equal(lost + AudioSystem.BlockFrames - 1, pairs[^1], 0.01f);
    }

    [Fact]
    public void WithoutSpeakersTheMixerGoesOnByTheClock()
    {
        AudioSystem.OpenDevice();
        var source = new Node("Source").Add(new AudioSource { Clip = AudioClip.Create("blip", Rate, Sine(400f, 0.03f, 1e-6f)) });
        source.Play();
        AudioSystem.ResetDevice();
        GameLoop.Advance();
        // No frame runs during this wait, so the source has to be carried to its end without
        // GameLoop. The device is reset after Play, while the clip of 0.03 seconds is still due.
        Assert.True(SpinWait.SpinUntil(() => !source.IsPlaying, TimeSpan.FromSeconds(30)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnotherThreadReadsWhatPlaysFromTheDisk(bool streamed)
    {
        float[] wave = Sine(400f, 0.05f, 1e-3f);
        WriteContent("keep.txt", "");
        var job = new ContentJob("Blip.song", ScratchContent, ScratchContent);
        if (streamed) AudioClip.WriteStreamed(job, "Blip", wave, wave);
        else AudioClip.Write(job, "Blip", wave);
        AudioSystem.OpenDevice();
        var source = new Node("Source").Add(new AudioSource { Clip = Assets.Load<AudioClip>("Blip") });
        source.Play();
        GameLoop.Advance();
        // Nothing steps the game here, so loading and playing must both be finished by other
        // threads.
        Assert.True(SpinWait.SpinUntil(() => !source.IsPlaying, TimeSpan.FromSeconds(30)));
        Assert.Equal(AudioLoadState.Loaded, source.Clip!.LoadState);
    }

    /// <summary>Each sample tells its place.</summary>
    sealed class SlowReader : IFrameReader
    {
        public bool IsReady { get; set; }

        public void Read(int firstFrame, Span<float> pairs)
        {
            // The samples lie in pairs, so halving the index gives both channels the same frame:
            // with firstFrame 10 the values run 10, 10, 11, 11.
            for (int i = 0; i < pairs.Length; i++) pairs[i] = firstFrame + i / 2;
        }

        public void Close() { }
    }

    sealed class Steady : Component, IAudioFilter
    {
        public void Filter(Span<float> samples, int channels) => samples.Fill(0.5f);
    }

    sealed class Poison : Component, IAudioFilter
    {
        /// <summary>
        /// Spoils one sample in each call and leaves the rest of the sound alone. The span must
        /// hold at least eight samples.
        /// </summary>
        public void Filter(Span<float> samples, int channels) => samples[7] = float.NaN;
    }
}
