namespace Vantor.App;

/// <summary>How much of a level's small things is drawn; the scales multiply the level's own distances.</summary>
public readonly record struct WorldDetail(float DetailDistanceScale, float RailDistanceScale, bool GroundCover)
{
    /// <summary>The detail that levels are made for.</summary>
    public static WorldDetail Authored => new(1f, 1f, true);

    /// <summary>A weak device draws it, and every triangle counts.</summary>
    public bool IsSparse => DetailDistanceScale < 1f;
}

public readonly record struct EffectiveGraphicsProfile(GraphicsMode Mode, float ResolutionScale, float EffectDensity, int MipLimit,
    WorldDetail World);

/// <summary>What each graphics mode asks for, in the order of the modes.</summary>
public sealed class GraphicsProfiles : Asset
{
    public sealed class Profile
    {
        public GraphicsMode mode;
        public float resolutionScale = 1f, effectDensity = 1f;
        public int mipLimit;
        public float detailDistanceScale = 1f, railDistanceScale = 1f;
        public bool groundCover = true;

        internal bool IsValid => resolutionScale is >= 0.25f and <= 1f && effectDensity is >= 0f and <= 1f && mipLimit is >= 0 and <= 4
            && detailDistanceScale is >= 0.25f and <= 2f && railDistanceScale is >= 0.25f and <= 2f;
    }

    public int version = 1;

    public Profile[] profiles =
    [
        new() { effectDensity = 0.65f },
        new() { mode = GraphicsMode.Quality },
        new()
        {
            mode = GraphicsMode.SuperPerformance, resolutionScale = 0.6f, effectDensity = 0.25f, mipLimit = 2,
            detailDistanceScale = 0.6f, railDistanceScale = 0.7f, groundCover = false,
        },
    ];

    public static Profile[] LoadOrDefaults()
    {
        var authored = Assets.Load<GraphicsProfiles>(nameof(GraphicsProfiles));
        string? fault = authored is not { version: 1, profiles.Length: 3 } ? "schema"
            : authored.profiles.Where((profile, place) => profile is not { IsValid: true } || (int)profile.mode != place).Any() ? "entry"
            : null;
        if (fault == null) return authored!.profiles;
        Log.Error($"[DeviceGfx] GraphicsProfiles {fault} invalid; conservative profile defaults used.");
        return new GraphicsProfiles().profiles;
    }
}
