namespace Vantor.Replay;

public sealed partial class ReplayActor : Component
{
    static readonly string[] EffectNames = ["WindLines", "Brake Squeal Audio", "NitroAura", "NitroTrail", "SimpleTyreSmoke", "RainSpray"];

    static readonly string[] EffectPrefixes =
    [
        "WheelspinSmoke_", "LateralSmoke_", "WallSmoke_", "CarSparks_", "WallContact_", "CarContact_", "TyreMark_",
        "ExhaustSmoke_", "ExhaustFlame_", "ExhaustGlow_", "Impact_", "BodyWindLine_", "PositionLightTrail_",
    ];

    /// <summary>Whether a node of this name is one that a car's effects make for themselves, and a copy would make again.</summary>
    public static bool IsRuntimeEffectName(string name) =>
        EffectNames.Contains(name) || EffectPrefixes.Any(prefix => name.StartsWith(prefix, StringComparison.Ordinal));

    public static void RemoveClonedRuntimeEffects(Node root)
    {
        foreach (Node node in root.Tree().Skip(1).Where(node => IsRuntimeEffectName(node.Name)).Reverse()) node.DestroyNow();
    }
}
