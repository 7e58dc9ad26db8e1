/*
 * Carries what the drawing of one car picture depends on, and derives the cache key from it. The
 * short constructor and the copying methods all end in the long constructor, which evens out its
 * input, copies the decals and computes the key last. No property has a setter, so a change means
 * a new request with its key worked out afresh. A default request skips the constructor and has
 * neither car nor key.
 */
namespace Vantor.Car.Preview;

/// <summary>Which picture of which car a screen wants. Requests with one <see cref="CacheKey"/> share one picture.</summary>
public readonly partial struct CarPreviewRequest
{
    public const int StageReflectionVersion = 1;

    public CarPreviewRequest(CarDefinition car, WheelDefinition wheel, CarVisualCustomization customization)
        : this(car, wheel, customization, CarPreviewAngle.Default) { }

    public CarPreviewRequest(
        CarDefinition car, WheelDefinition? wheel, CarVisualCustomization customization, CarPreviewAngle angle,
        IReadOnlyList<DecalPlacement>? decals = null, ExhaustDefinition? exhaust = null, SpoilerDefinition? spoiler = null,
        bool overrideSpoiler = false, bool showroom = false, string? bodyState = null, int detail = 0, UsedStageLook stage = default,
        ExhaustFinish? exhaustFinish = null, string? fabricationState = null)
    {
        Car = car;
        Wheel = wheel;
        Customization = customization;
        Angle = angle;
        Exhaust = exhaust;
        ExhaustFinish = exhaustFinish;
        Spoiler = spoiler;
        OverrideSpoiler = overrideSpoiler;
        (Showroom, Stage, Detail) = (showroom, stage, Math.Max(0, detail));
        // Copies each decal, so later edits to the caller's list cannot make the picture differ
        // from its key. An empty list becomes null and so yields the same key as none.
        Decals = decals is { Count: > 0 } ? [.. decals.Select(decal => decal?.Copy())!] : null;
        BodyState = string.IsNullOrWhiteSpace(bodyState) ? null : bodyState;
        FabricationState = string.IsNullOrWhiteSpace(fabricationState) ? null : fabricationState;
        // Has to stay last, as CarPreviewKey reads the properties set above; one set later would
        // be keyed at its default.
        CacheKey = CarPreviewKey.Of(this);
    }

    public CarDefinition Car { get; }
    public WheelDefinition? Wheel { get; }
    public CarVisualCustomization Customization { get; }
    public CarPreviewAngle Angle { get; }

    /// <summary>Null is the car's own.</summary>
    public ExhaustDefinition? Exhaust { get; }
    public ExhaustFinish? ExhaustFinish { get; }

    /// <summary>Counts only with <see cref="OverrideSpoiler"/>; null is then none at all.</summary>
    public SpoilerDefinition? Spoiler { get; }
    public bool OverrideSpoiler { get; }
    public IReadOnlyList<DecalPlacement>? Decals { get; }
    public string? BodyState { get; }
    public string? FabricationState { get; }
    public bool Showroom { get; }
    public UsedStageLook Stage { get; }

    /// <summary>The picture's side in pixels; 0 for the usual one.</summary>
    public int Detail { get; }
    public string CacheKey { get; }

    public bool IsValid => Car.IsAlive() && Car.HasTemplate;

    public CarPreviewRequest WithAngle(CarPreviewAngle angle) => With(Wheel, Customization, angle, Detail);

    /// <summary>
    /// Below 0 counts as 0, which leaves the size out of the key; 512 adds |d512.
    /// </summary>
    public CarPreviewRequest WithDetail(int pixels) => With(Wheel, Customization, Angle, pixels);

    public CarPreviewRequest Wearing(WheelDefinition? wheel, CarVisualCustomization look) => With(wheel, look, Angle, Detail);

    public CarPreviewRequest Mirrored(bool mirrored) => WithAngle(Angle.WithMirrored(mirrored));

    /// <summary>
    /// A new property must be passed on here and added to CarPreviewKey, or copies lose it and
    /// differing pictures share a key.
    /// </summary>
    CarPreviewRequest With(WheelDefinition? wheel, CarVisualCustomization look, CarPreviewAngle angle, int detail) => new(
        Car, wheel, look, angle, Decals, Exhaust, Spoiler, OverrideSpoiler, Showroom, BodyState, detail, Stage, ExhaustFinish,
        FabricationState);
}
