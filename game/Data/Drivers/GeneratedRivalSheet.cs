/*
 * Carries a finished rival from RivalGenerator to BotDriverDefinition.ConfigureGeneratedRuntime.
 * The generator fills it in steps: identity, car and build when it is created, then the look, then
 * the driving character. The later steps read what the earlier ones set, which is why those
 * members can be set within the assembly.
 */
using Vantor.Audio;

namespace Vantor.Data;

/// <summary>A rival that nobody authored. It is never stored: its seed makes it again.</summary>
public sealed record GeneratedRivalSheet
{
    public string Id { get; init; }
    public string DisplayName { get; init; }
    public int Seed { get; init; }
    public float Difficulty01 { get; init; }

    public CarDefinition Car { get; init; }
    public IReadOnlyList<VehicleUpgradeDefinition> Build { get; init; }

    public WheelDefinition Wheel { get; internal set; }
    public ExhaustDefinition? Exhaust { get; internal set; }
    public SpoilerDefinition Spoiler { get; internal set; }
    public ProceduralEngineAudio.MufflerVariant Muffler { get; internal set; }
    public CarVisualCustomization Visual { get; internal set; }

    public float Aggression { get; internal set; }
    public float Defending { get; internal set; }
    public float DriftFlamboyance { get; internal set; }
    public BotRaceArc RaceArc { get; internal set; }

    /// <summary>
    /// The ids and the stance are read out of Visual, so they have no meaning until BuildLook has
    /// set it.
    /// </summary>
    public string PaintPresetId => Visual.PaintPreset.Id;
    public string PaintColorId => Visual.PaintColor.Id;
    public string RimFinishId => Visual.RimFinish.Id;
    public string RimColorId => Visual.RimColor.Id;
    public StanceSettings Stance => Visual.Stance;
}
