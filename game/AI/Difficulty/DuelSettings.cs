using static Vantor.AI.RaceDifficultyProfile;

namespace Vantor.AI;

/// <summary>What a race against the player takes on our narrow roads, beyond a rival's profile.</summary>
public sealed class DuelSettings : Asset
{
    static readonly KeptAsset<DuelSettings> Kept = new(nameof(DuelSettings));

    /// <summary>The courses that races take: the lead at which the rival aims, along the way.</summary>
    public ScriptBeat[] hunter = [], frontRunner = [], seesaw = [];

    /// <summary>What a made-up rival has in hand to keep to his course, besides parts one stage better. Those in between lie in between.</summary>
    public Reserve weakest, strongest;
    public float maxPowerBonus, maxCornerBonus, maxTopSpeedBonus, easePower;
    public float deciderEntryGapSeconds, qualityShiftSeconds, deciderShadow;

    public static DuelSettings? Load() => Kept.Load();

    public ScriptBeat[] CourseOf(RaceScriptShape shape) => shape switch
    {
        RaceScriptShape.Hunter => hunter,
        RaceScriptShape.Seesaw => seesaw,
        RaceScriptShape.FrontRunner => frontRunner,
        _ => [],
    };

    /// <summary>Pace on top of his own, and how much of it he gives away again: while he waits, and in the decider (per cent).</summary>
    public struct Reserve
    {
        public float difficulty, basePace, easePace, deciderPace;
    }
}
