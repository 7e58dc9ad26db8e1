using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantor.Engine;

/// <summary>A queue of samples to the system's default output. The system converts the rate and follows a change of default.</summary>
internal sealed unsafe class Speakers : IDisposable
{
    readonly SDL_AudioStream* stream;

    Speakers(SDL_AudioStream* stream) => this.stream = stream;

    public int QueuedFrames => SDL_GetAudioStreamQueued(stream) / (AudioSystem.Channels * sizeof(float));

    /// <summary>How much the system takes out at a time, in our frames.</summary>
    public int GulpFrames
    {
        get
        {
            SDL_AudioSpec format;
            int frames;
            bool known = SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(stream), &format, &frames) && format.freq > 0;
            return known ? (int)((long)frames * AudioSystem.SampleRate / format.freq) : AudioSystem.BlockFrames;
        }
    }

    /// <summary>False once the system knows other outputs, but no longer the one that plays.</summary>
    public bool IsThere
    {
        get
        {
            int count;
            SDL_AudioDeviceID* outputs = SDL_GetAudioPlaybackDevices(&count);
            ReadOnlySpan<byte> playing = NameOf(SDL_GetAudioStreamDevice(stream));
            // Without a name it can't be told.
            bool found = count == 0 || playing.IsEmpty;
            for (int i = 0; i < count; i++) found |= NameOf(outputs[i]).SequenceEqual(playing);
            SDL_free(outputs);
            return found;
        }
    }

    /// <summary>How many outputs the system knows of.</summary>
    public static int Count
    {
        get
        {
            int count;
            SDL_free(SDL_GetAudioPlaybackDevices(&count));
            return count;
        }
    }

    /// <summary>Connects to the system's sound service, anew if it was connected. On the game's thread only, and with no speakers open.</summary>
    public static bool Prepare()
    {
        // A service that is still away would else be passed over for good, for another that may lead nowhere.
        if (SDL_GetCurrentAudioDriver() is { } driver) SDL_SetHint(SDL_HINT_AUDIO_DRIVER, driver);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "512"u8);
        return SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>Null while there is no output.</summary>
    public static Speakers? Open()
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = AudioSystem.Channels, freq = AudioSystem.SampleRate };
        SDL_AudioStream* stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
        if (stream == null) return null;
        SDL_ResumeAudioStreamDevice(stream);
        return new Speakers(stream);
    }

    public bool Put(ReadOnlySpan<float> pairs)
    {
        fixed (float* first = pairs) return SDL_PutAudioStreamData(stream, (nint)first, pairs.Length * sizeof(float));
    }

    public void Dispose() => SDL_DestroyAudioStream(stream);

    static ReadOnlySpan<byte> NameOf(SDL_AudioDeviceID output) =>
        MemoryMarshal.CreateReadOnlySpanFromNullTerminated(Unsafe_SDL_GetAudioDeviceName(output));
}
