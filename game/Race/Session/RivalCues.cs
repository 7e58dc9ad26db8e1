/*
 * Turns the signals of RivalTells into smoke and sound at the rival's car. Listen signs up when a
 * race's content has spawned, and Forget takes everything back before that and on disable. A nitro
 * wind-up puts the car on the venting list with an end time, and OnFrame puffs vapour for the cars
 * on it until then. The other four signals lead to Bang, which plays one exhaust pop. The particle
 * system and the voice are built once and shared by all rivals.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>
/// Shows and sounds what a rival gives away. Before a shot of nitro he vents the line, in two plumes over his bonnet; and whenever a chase
/// gets to him, his exhaust bangs.
/// </summary>
public sealed class RivalCues : RaceService<RivalCues>
{
    /// <summary>
    /// The rate is for one plume. A car has two, so 260 puffs a second, and with a life of at most
    /// 0.4 s about 104 of them are in the air, within the limit of 200.
    /// </summary>
    const int Pops = 3, MostPuffs = 200, PuffsASecond = 130;
    /// <summary>
    /// The rest between bangs is shared by all rivals, so signals that come together give one bang.
    /// </summary>
    const float BangRest = 0.3f, CarriedAlong = 0.9f;

    /// <summary>
    /// Given for one side; Puff flips x for the other.
    /// </summary>
    static readonly Vector3 BonnetEdge = new(0.45f, 1f, 0.75f), PlumeSpeed = new(1.6f, 4.2f, 0f);

    readonly List<(CarController_V2 Car, float Until)> venting = new(4);
    GameManager game;
    ParticleSystem vapour;
    AudioSource voice;
    AudioClip hiss;
    AudioClip[] pops;
    float owed, bangedAt;

    public bool IsVenting => venting.Count > 0;

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Listen;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= Listen;
        Forget();
    }

    protected override void OnFrame()
    {
        // Cars that are done or gone leave first, so that Puff does not ask a dead car for its
        // place.
        venting.RemoveAll(static vent => Time.Now >= vent.Until || !vent.Car.IsAlive());
        if (!IsVenting) return;
        // The part of a puff that is left over waits for the next frame: at 60 frames a second
        // 2.17 are owed, 2 are sent and 0.17 stays. Otherwise the plume would thin out with the
        // frame rate.
        for (owed += PuffsASecond * Time.Frame; owed >= 1f; owed--)
            foreach (var (car, _) in venting)
                for (int side = -1; side <= 1; side += 2) Puff(car, side);
    }

    // The tells drop their listeners with each new race.
    void Listen()
    {
        // Taking the handlers off first keeps a second spawn from adding them twice. Removing one
        // that is not there does nothing.
        Forget();
        (bangedAt, owed) = (float.NegativeInfinity, 0f);
        if (vapour == null) Build();
        RivalTells.NitroWindUpStarted += Vent;
        RivalTells.OpeningForced += Bang;
        RivalTells.TiringStarted += Bang;
        RivalTells.CounterattackStarted += Bang;
        RivalTells.Spent += Bang;
    }

    void Forget()
    {
        venting.Clear();
        vapour?.StopAndClear();
        RivalTells.NitroWindUpStarted -= Vent;
        RivalTells.OpeningForced -= Bang;
        RivalTells.TiringStarted -= Bang;
        RivalTells.CounterattackStarted -= Bang;
        RivalTells.Spent -= Bang;
    }

    /// <summary>Under the race's cover: read while it is driven, they would stall a frame.</summary>
    void Build()
    {
        vapour = new Node("NitroVapour", Node).Add(new ParticleSystem
        {
            loop = false,
            maxParticles = MostPuffs,
            UsualCount = MostPuffs,
            Material = Assets.Load<Material>("Effects/ExhaustSmoke"),
            drag = 1f,
            colorOverLife = new([new(Color.White, 0f)], [new(0.6f, 0f), new(1f, 0.15f), new(0.9f, 0.5f), new(0f, 1f)]),
            sortByDistance = true,
            sizeOverLife = Curve.Linear(0f, 0.6f, 1f, 3f),
        });
        voice = new Node("RivalCue", Node).Add(new AudioSource { Group = AudioRouting.Car });
        CarVoiceDistance.ApplyTo(voice);
        voice.Node.Add<CarOneShotAudioGain>();
        hiss = Read("NitroPurge");
        // Pops is both the number of takes loaded and the limit of the draw in Bang, so the two
        // must change together.
        pops = [.. Enumerable.Range(1, Pops).Select(static take => Read($"ExhaustPop_{take}"))];
    }

    static AudioClip Read(string name)
    {
        AudioClip clip = Assets.Load<AudioClip>("Sounds/" + name);
        clip?.LoadAudioData();
        return clip;
    }

    void Vent(BotDriver bot)
    {
        if (bot.Node.Get<CarController_V2>() is not { } car) return;
        // No signal ends the venting; the time does.
        venting.Add((car, Time.Now + RivalNitroPilot.WindUpSeconds));
        Say(car, hiss);
    }

    void Bang(BotDriver bot)
    {
        if (Time.Now - bangedAt < BangRest || bot.OrNull()?.Node.Get<CarController_V2>() is not { } car) return;
        // Set after the car was found, so a bot without one does not use up the rest.
        bangedAt = Time.Now;
        car.Node.FindInChildren<ExhaustController>()?.Bang();
        Say(car, pops[Chance.Range(0, Pops)]);
    }

    void Say(CarController_V2 car, AudioClip clip)
    {
        // One source speaks for all rivals, so it is moved to the car before it plays.
        voice.Node.Position = car.Node.Position;
        voice.PlayOneShot(clip, GameAudioSettings.EffectsVolume);
    }

    void Puff(CarController_V2 car, int side)
    {
        var mirrored = new Vector3(side, 1f, 1f);
        // The puffs take over most of the car's speed, or they would be left behind at once: at 50
        // m/s they start with 45 and drift back at 5.
        vapour.Emit(vapour.NewParticle() with
        {
            Position = car.Node.PointToWorld(BonnetEdge * mirrored) + Chance.InsideSphere() * 0.16f,
            Velocity = car.WorldVelocity * CarriedAlong + Vector3.Transform(PlumeSpeed * mirrored, car.Node.Rotation) + Chance.InsideSphere() * 0.9f,
            Color = Color.White.WithAlpha(Chance.Range(0.6f, 0.9f)),
            Lifetime = Chance.Range(0.2f, 0.4f),
            Size = Chance.Range(0.2f, 0.5f),
            Rotation = Chance.Range(0f, 360f),
        });
    }
}
