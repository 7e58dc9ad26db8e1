using Vantor.Audio;
using Vantor.Car.Effects;
using Vantor.Race;

namespace Vantor.AI;

/// <summary>Gives away that an opponent is about to fire nitro: the pipes begin to burn in the boost's colour, and a turbine winds up.</summary>
public sealed class NitroWarning : Component
{
    /// <summary>Several may answer the player's nitro in one instant, and would ring as a single turbine at triple strength.</summary>
    const float LowestPitch = 0.92f, HighestPitch = 1.08f;

    BotDriver? bot;
    ExhaustController? exhaust;
    AudioSource voice;
    AudioClip? turbine;

    protected override void OnCreate()
    {
        turbine = Assets.Load<AudioClip>("Sounds/NitroWindUp");
        turbine?.LoadAudioData();
        Node host = new("NitroWarning_Sound", Node);
        voice = host.Add(new AudioSource { Group = AudioRouting.Car });
        CarVoiceDistance.ApplyTo(voice);
        host.Add<CarOneShotAudioGain>();
    }

    protected override void OnFirstFrame() => (bot, exhaust) = (Node.Get<BotDriver>(), Node.FindInChildren<ExhaustController>());

    protected override void OnEnable() => RivalTells.NitroWindUpStarted += Sound;

    protected override void OnDisable() => RivalTells.NitroWindUpStarted -= Sound;

    protected override void OnFrame() => exhaust?.NitroWindUp01 = bot is { IsFrozen: false } ? bot.NitroWindUp01 : 0f;

    void Sound(BotDriver rival)
    {
        if (rival != bot || turbine == null) return;
        voice.Pitch = Chance.Range(LowestPitch, HighestPitch);
        voice.PlayOneShot(turbine);
    }
}
