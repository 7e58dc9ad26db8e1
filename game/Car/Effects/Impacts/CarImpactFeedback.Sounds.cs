using Vantor.Audio;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

// The sound of bodywork: a crash for each strike, and metal that grinds for as long as it rubs. A touch between cars throws no sparks
// here, but it is heard.
public sealed partial class CarImpactFeedback
{
    const int SoundsOfEach = 3;
    const float HeavyFrom = 0.45f, SoftestHit = 0.7f, HardestHit = 2f;    // a hit has to be heard over an engine at full load
    const float ScrapeFromSpeed = 1f, ScrapeFullSpeed = 30f, SlowScrapePitch = 0.8f, FastScrapePitch = 1.15f;    // m/s
    const float TouchPanMetres = 1f;    // a flank is no farther from the ears
    const float CarRubLevel = 0.5f, ScrapeRiseRate = 30f, ScrapeFallRate = 7f, Silent = 0.004f;

    static int lastTake;

    AudioClip[] lightHits, heavyHits;
    AudioClip? scrapeLoop;
    AudioSource hitVoice, scrapeVoice;
    float scrapeVolume;

    static CarImpactFeedback() => GameLoop.Resetting += () => lastTake = 0;

    /// <summary>Read before anything is hit, since a file that is read in that very frame stalls it.</summary>
    void ReadSounds()
    {
        (lightHits, heavyHits) = (ReadTakes("ImpactLight"), ReadTakes("ImpactHeavy"));
        scrapeLoop = ReadSound("ScrapeLoop");
    }

    static AudioClip[] ReadTakes(string name) =>
        [.. Enumerable.Range(1, SoundsOfEach).Select(number => ReadSound($"{name}_{number}")!)];

    static AudioClip? ReadSound(string name)
    {
        AudioClip? clip = Assets.Load<AudioClip>("Sounds/" + name);
        clip?.LoadAudioData();
        return clip;
    }

    /// <summary>Under the cars' duck and heard from where it happens, like all that a car says.</summary>
    AudioSource AddVoice(string name)
    {
        Node host = new(name, Node);
        AudioSource voice = host.Add(new AudioSource { Group = AudioRouting.Car, PanMetres = TouchPanMetres });
        CarVoiceDistance.ApplyTo(voice);
        host.Add<CarOneShotAudioGain>();
        return voice;
    }

    void PlayHit(Vector3 point, float severity)
    {
        if (lightHits == null) return;
        if (!hitVoice.IsAlive()) hitVoice = AddVoice("Impact_Sound");
        hitVoice.Node.Position = point;

        // Cars that touch sound in the same frame, and one take played twice is a single sound at double the level.
        lastTake = (lastTake + 1) % SoundsOfEach;
        hitVoice.PlayOneShot((severity > HeavyFrom ? heavyHits : lightHits)[lastTake], Lerp(SoftestHit, HardestHit, severity));
    }

    void OnCarHit(float severity) => PlayHit(CarContactPoint(), severity);

    Vector3 CarContactPoint()
    {
        float ahead = car.CarRubAtFront ? car.CarRubLongitudinal01 : -car.CarRubLongitudinal01;
        Vector3 place = new(car.CarRubSide * (1f - car.CarRubLongitudinal01) * car.BodyHalfWidth, car.RideHeight, ahead * car.BodyHalfLength);
        return Node.PointToWorld(place);
    }

    void SoundScrape()
    {
        float speed = replaySource?.Speed ?? car.ActualSpeed;
        float rub = IsScraping ? 1f : IsLive ? CarRubLevel * car.CarRub01 * (1f - car.CarRubLongitudinal01) : 0f;
        float wanted = rub * Lerp(0.4f, 1f, speed / ScrapeFullSpeed) * InverseLerp(0f, ScrapeFromSpeed, speed);
        scrapeVolume = Smooth.Towards(scrapeVolume, wanted, wanted > scrapeVolume ? ScrapeRiseRate : ScrapeFallRate, Time.Frame);
        if (scrapeVolume < Silent)
        {
            if (scrapeVoice is { IsPlaying: true }) scrapeVoice.Stop();
            return;
        }
        if (!scrapeVoice.IsAlive()) (scrapeVoice = AddVoice("Impact_Scrape")).Loop = true;
        if (!scrapeVoice.IsPlaying)
        {
            scrapeVoice.Clip = scrapeLoop;
            scrapeVoice.TimeSamples = Chance.Range(0, Math.Max(1, scrapeLoop?.Samples ?? 1));
            scrapeVoice.Play();
        }
        if (rub > 0f) scrapeVoice.Node.Position = IsScraping ? ContactFrame(car, ScrapeSide).Point : CarContactPoint();
        scrapeVoice.Volume = scrapeVolume;
        scrapeVoice.Pitch = Lerp(SlowScrapePitch, FastScrapePitch, speed / ScrapeFullSpeed);
    }

    void StopScrape()
    {
        scrapeVolume = 0f;
        scrapeVoice.OrNull()?.Stop();
    }
}
