namespace Vantor.Audio;

/// <summary>What beds, calls and whooshes go by in one frame.</summary>
sealed class AmbienceScene
{
    public AmbienceSettings Settings;

    /// <summary>None while the world is not to be heard.</summary>
    [AllowNull] public AmbienceProfile Profile;

    /// <summary>0 by day, 1 at sunset, 2 at night.</summary>
    public int Time;
    public bool Raining;

    /// <summary>Both smoothed. The factor runs from 0 at a crawl to 1 at racing speed.</summary>
    public float SpeedFactor, Kmh;

    /// <summary>The game's sound is paused, or was until a frame ago: what ends now is silent already, and must not come back to fade.</summary>
    public bool Held;

    /// <summary>The multipliers of wind, foliage and life.</summary>
    public Vector3 Zone = Vector3.One;

    public bool IsAudible => Profile != null && Settings.Master > 0f;

    public float ZoneOf(AmbienceZoneChannel channel) => channel == AmbienceZoneChannel.None ? 1f : Zone[(int)channel - 1];

    public static float Jitter(float decibels) => MathF.Pow(10f, Chance.Source.Range(-decibels, decibels) / 20f);

    /// <summary>The wait for something that happens by chance, on average once in this time.</summary>
    public static float RandomWait(float meanSeconds) => -meanSeconds * MathF.Log(1f - Chance.Source.NextSingle());

    /// <summary>One of the loaded clips by chance, and not the last one again if there is another; -1 if none is ready.</summary>
    public static int PickVariant(AudioClip[] clips, int last)
    {
        int start = Chance.Source.Next(clips.Length);
        for (int tried = 0; tried < 2 * clips.Length; tried++)
        {
            int index = (start + tried) % clips.Length;
            if (index == last && tried < clips.Length) continue;
            clips[index]?.LoadAudioData(forLong: true);
            if (clips[index]?.LoadState == AudioLoadState.Loaded) return index;
        }
        return -1;
    }
}
