using System.Runtime.InteropServices;
using Vantor.Engine.Signal;

namespace Vantor.Engine;

public enum AudioLoadState { Unloaded, Loading, Loaded, Failed }

/// <summary>
/// A piece of sound. Loading the asset reads only its length: the samples lie in a file beside it, which is read when the clip
/// first plays or is asked to load, or, for a streamed clip, bit by bit while it plays.
/// </summary>
public sealed class AudioClip : Asset
{
    // In frames.
    const int LongestHeld = 2 * AudioSystem.SampleRate;

    [Stored] int samples;
    [Stored] int channels = 1;
    [Stored] int frequency = AudioSystem.SampleRate;
    [Stored] float peak = 1f;
    [Stored] bool streamed;
    [Stored] string file = "";

    volatile short[]? data;
    MemoryFrames? memory;
    volatile AudioLoadState state;
    bool staysOnDisk;

    /// <summary>The length in frames: moments, whatever the number of channels.</summary>
    public int Samples => samples;
    public int Channels => channels;
    public int Frequency => frequency;
    public float Length => samples / (float)frequency;
    public bool IsStreamed => streamed;
    public AudioLoadState LoadState => streamed ? AudioLoadState.Loaded : state;

    /// <summary>What one step of the 16-bit samples is worth.</summary>
    internal float Scale => peak / short.MaxValue;

    /// <summary>A clip that lives in memory, from one array for each of its one or two channels.</summary>
    public static AudioClip Create(string name, int frequency, params float[][] channels)
    {
        float peak = Math.Max(1e-9f, channels.Max(channel => channel.Max(Math.Abs)));
        var data = new short[channels[0].Length * channels.Length];
        for (int channel = 0; channel < channels.Length; channel++)
        {
            for (int frame = 0; frame < channels[0].Length; frame++)
                data[frame * channels.Length + channel] = (short)MathF.Round(channels[channel][frame] / peak * short.MaxValue);
        }
        return new AudioClip
        {
            Name = name, samples = channels[0].Length, channels = channels.Length, frequency = frequency, peak = peak,
            data = data, state = AudioLoadState.Loaded,
        };
    }

    /// <summary>Stores a clip of one or two channels as built content.</summary>
    public static AudioClip Write(ContentJob job, string assetPath, params float[][] channels)
    {
        AudioClip clip = Create("", AudioSystem.SampleRate, channels);
        clip.file = assetPath + ".samples";
        job.WriteFile(clip.file, MemoryMarshal.AsBytes<short>(clip.data));
        job.Write(assetPath, clip);
        return clip;
    }

    /// <summary>Stores a long stereo piece as built content that is never in memory as a whole.</summary>
    public static AudioClip WriteStreamed(ContentJob job, string assetPath, float[] left, float[] right)
    {
        var clip = new AudioClip { samples = left.Length, channels = 2, streamed = true, file = assetPath + ".pages" };
        job.WriteFile(clip.file, PackedSound.Pack(left, right));
        job.Write(assetPath, clip);
        return clip;
    }

    /// <summary>Starts reading the samples; <see cref="LoadState"/> tells when they are there.</summary>
    /// <param name="forLong">It will mostly wait, or play on and on: a long clip is then read bit by bit while it plays.</param>
    public void LoadAudioData(bool forLong = false)
    {
        if (LoadState != AudioLoadState.Unloaded) return;
        (state, staysOnDisk) = (AudioLoadState.Loading, forLong && samples > LongestHeld);
        if (AudioSystem.IsRealTime) Task.Run(Read);
        else Read();
    }

    /// <summary>Lets go of the samples. What sounds now plays on, and a clip made in memory keeps them.</summary>
    public void UnloadAudioData()
    {
        if (file == "" || state == AudioLoadState.Loading) return;
        (data, memory) = (null, null);
        state = AudioLoadState.Unloaded;
    }

    /// <summary>A copy of all the samples, one array for each channel: for measuring, not for playing.</summary>
    public float[][] ReadChannels()
    {
        var frames = new float[2 * samples];
        IFrameReader? reader = OpenReader(0, loops: false, atOnce: true);
        for (int first = 0; reader != null && first < samples; first += PackedSound.PageFrames)
        {
            (reader as PageStream)?.ReadAhead();
            reader.Read(first, frames.AsSpan(2 * first, 2 * Math.Min(PackedSound.PageFrames, samples - first)));
        }
        reader?.Close();
        return [.. Enumerable.Range(0, channels).Select(side => Enumerable.Range(0, samples).Select(i => frames[2 * i + side]).ToArray())];
    }

    /// <summary>What is loaded now.</summary>
    internal MemoryFrames? Memory
    {
        get
        {
            if (data is not { } loaded) return null;
            return memory is { } known && known.Data == loaded ? known : memory = new MemoryFrames(loaded, channels, Scale);
        }
    }

    /// <summary>Null when the samples cannot be had.</summary>
    /// <param name="atOnce">The caller cannot wait until another thread has read them.</param>
    internal IFrameReader? OpenReader(int firstFrame, bool loops, bool atOnce = false)
    {
        atOnce |= !AudioSystem.IsRealTime;
        if (streamed) return PageStream.Open(file, PageFormat.Packed, samples, firstFrame, loops, atOnce);
        if (staysOnDisk && state != AudioLoadState.Failed)
            return PageStream.Open(file, new PlainPages(channels, Scale), samples, firstFrame, loops, atOnce);
        if (Memory is { } loaded) return loaded;
        if (state == AudioLoadState.Failed) return null;
        if (atOnce) return Read() == null ? null : Memory;
        LoadAudioData();
        return new LateFrames(this);
    }

    short[]? Read()
    {
        try
        {
            using FileStream stream = SafeFile.OpenRead(Assets.Locate(file) ?? file);
            var loaded = new short[staysOnDisk ? 0 : samples * channels];
            // What stays there passes through once, so that the system has it at hand when it plays.
            if (staysOnDisk) stream.CopyTo(Stream.Null);
            else stream.ReadExactly(MemoryMarshal.AsBytes(loaded.AsSpan()));
            data = loaded;
            state = AudioLoadState.Loaded;
            return loaded;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Warning($"[Sound] The samples of {this} cannot be read: {exception.Message}");
            state = AudioLoadState.Failed;
            return null;
        }
    }
}
