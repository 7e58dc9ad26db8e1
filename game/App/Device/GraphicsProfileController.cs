namespace Vantor.App;

/// <summary>How much of a level's small things is drawn; the scales multiply the level's own distances.</summary>
public readonly record struct WorldDetail(float DetailDistanceScale, float RailDistanceScale, bool GroundCover)
{
    /// <summary>The detail that levels are made for.</summary>
    public static WorldDetail Authored => new(1f, 1f, true);
}

public readonly record struct EffectiveGraphicsProfile(WorldDetail World);

/// <summary>The graphics quality in force.</summary>
public static partial class GraphicsProfileController
{
    public static EffectiveGraphicsProfile Current { get; private set; } = new(WorldDetail.Authored);
}
