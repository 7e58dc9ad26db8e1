/*
 * Plays passing sounds to either side while the car is on the road and faster than a set speed.
 * Update keeps one deadline, due: the first call that gets past the checks loads the clips and
 * sets it, and later calls start a whoosh once it has passed and then set the next. Play hands the
 * whoosh to an idle source from a small fixed pool. A failed check clears the deadline, so driving
 * on begins with a fresh wait and not with a sound.
 */
namespace Vantor.Audio;

/// <summary>Things by the road rushing past: the faster the car, the more often, the louder and the higher.</summary>
sealed class AmbienceWhooshes(Node host, AmbienceScene scene)
{
    const int WhooshSourceCount = 3, Priority = 180;
    const float SideChangeChance = 0.6f;

    readonly AudioSource[] sources =
        [.. Enumerable.Range(0, WhooshSourceCount)
            .Select(_ => SoundHost.AddVoice(host, "Ambience whoosh", AudioRouting.Outside, Priority))];

    float? due;
    int lastVariant = -1;
    bool onLeft;

    public void Update(bool onRoad)
    {
        AmbienceSettings? settings = scene.Settings;
        if (!onRoad || !scene.IsAudible || settings.whooshClips is not [_, ..] || scene.Kmh <= settings.whooshMinKmh || Time.Scale <= 0f)
        {
            due = null;
            // What a pause holds must not come back in the next place.
            if (!onRoad && scene.Held) Array.ForEach(sources, static source => source.Stop());
            return;
        }
        if (Time.UnscaledNow < due) return;

        float speed = settings.whooshFullKmh > settings.whooshMinKmh
            ? Maths.InverseLerp(settings.whooshMinKmh, settings.whooshFullKmh, scene.Kmh)
            : 0f;
        if (due != null) Play(settings, speed);
        else foreach (AudioClip clip in settings.whooshClips) clip?.LoadAudioData();
        // With the default settings 165 km/h is halfway from 80 to 250, so speed is 0.5; raised to
        // 1.6 that is 0.33, which gives a rate of about 0.86 a second and passes about 1.16 s to
        // RandomWait. The curve keeps whooshes sparse until the car is quite fast.
        float rate = Maths.Lerp(settings.whooshRateMin, settings.whooshRateMax, MathF.Pow(speed, settings.whooshRateCurve));
        due = Time.UnscaledNow + (rate <= 0.001f ? 1f : Math.Max(settings.whooshMinGapSeconds, AmbienceScene.RandomWait(1f / rate)));
    }

    void Play(AmbienceSettings settings, float speed)
    {
        AudioSource? source = Array.Find(sources, static source => !source.IsPlaying);
        int variant = AmbienceScene.PickVariant(settings.whooshClips, lastVariant);
        // With all sources busy or no variant to pick, the whoosh is dropped and not queued:
        // Update sets the next deadline either way.
        if (source == null || variant < 0) return;
        onLeft ^= Chance.Source.NextSingle() < SideChangeChance;
        source.Clip = settings.whooshClips[lastVariant = variant];
        source.Pan = Chance.Source.Range(settings.whooshPanMin, settings.whooshPanMax) * (onLeft ? -1f : 1f);
        source.Volume = settings.Master * Maths.Lerp(settings.whooshGainMin, settings.whooshGainMax, speed)
            * AmbienceScene.Jitter(settings.whooshGainJitterDb);
        source.Pitch = Maths.Lerp(settings.whooshPitchMin, settings.whooshPitchMax, speed)
            * (1f + Chance.Source.Range(-settings.whooshPitchJitter, settings.whooshPitchJitter));
        source.Play();
    }
}
