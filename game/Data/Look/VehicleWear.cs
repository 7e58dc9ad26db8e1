/*
 * Stores how worn a car body is, as dirt, scratches and rust for each of five regions, plus a seed
 * for the pattern. The fields are public and can be written directly, so values may be out of
 * range until Sanitized, the amounts' constructor or a Set call brings them back. Reading by
 * region or kind goes through Get and Of, on which the summaries and the setters build. These are
 * structs, so a change to a copy does not reach the value it came from.
 */
namespace Vantor.Data;

public enum VehicleWearKind { Dirt, Scratches, Rust }

public enum VehicleWearRegion { Left, Right, Front, Rear, Top }

/// <summary>How much of one region each kind of wear covers, 0 to 1.</summary>
public record struct VehicleWearAmounts
{
    public float Dirt, Scratches, Rust;

    /// <summary>
    /// Each share passes through Share, so a NaN or infinite amount becomes 0, and 1.4 becomes 1.
    /// </summary>
    public VehicleWearAmounts(float dirt, float scratches, float rust) =>
        (Dirt, Scratches, Rust) = (Share(dirt), Share(scratches), Share(rust));

    /// <summary>
    /// Rebuilding through the constructor is what repairs amounts whose fields were set directly.
    /// </summary>
    public readonly VehicleWearAmounts Sanitized() => new(Dirt, Scratches, Rust);

    internal readonly float Of(VehicleWearKind kind) =>
        kind switch { VehicleWearKind.Dirt => Dirt, VehicleWearKind.Scratches => Scratches, _ => Rust };

    static float Share(float amount) => Maths.Clamp01(amount.OrIfNotFinite(0));
}

/// <summary>The dirt, scratches and rust on the five regions of a body. The field names are its stored form.</summary>
public record struct VehicleWearSettings
{
    const float UsualSeed = 17;
    const float LargestSeed = 1000;
    /// <summary>
    /// Wear at or below this share counts as none, so tiny remainders do not make a car look worn
    /// to HasAnyWear.
    /// </summary>
    const float Invisible = 0.0001f;

    /// <summary>
    /// Enum.GetValues sorts by value, which here is the order of declaration: Left, Right, Front,
    /// Rear, Top.
    /// </summary>
    public static readonly IReadOnlyList<VehicleWearRegion> RegionOrder = Enum.GetValues<VehicleWearRegion>();

    public VehicleWearAmounts Left, Right, Front, Rear, Top;
    public float PatternSeed;

    public static VehicleWearSettings Clean => Uniform(0, 0, 0, UsualSeed);
    public static VehicleWearSettings CompletelyDirty => Uniform(1, 1, 1, UsualSeed);

    public readonly bool HasAnyWear =>
        Max(VehicleWearKind.Dirt) > Invisible || Max(VehicleWearKind.Scratches) > Invisible || Max(VehicleWearKind.Rust) > Invisible;

    public static VehicleWearSettings Uniform(float dirt, float scratches, float rust, float seed)
    {
        var all = new VehicleWearAmounts(dirt, scratches, rust);
        return new VehicleWearSettings { Left = all, Right = all, Front = all, Rear = all, Top = all, PatternSeed = seed }.Sanitized();
    }

    public readonly VehicleWearSettings Sanitized() => new()
    {
        Left = Left.Sanitized(),
        Right = Right.Sanitized(),
        Front = Front.Sanitized(),
        Rear = Rear.Sanitized(),
        Top = Top.Sanitized(),
        PatternSeed = Maths.Clamp(PatternSeed.OrIfNotFinite(UsualSeed), 0, LargestSeed),
    };

    public readonly VehicleWearAmounts Get(VehicleWearRegion region) => region switch
    {
        VehicleWearRegion.Left => Left,
        VehicleWearRegion.Right => Right,
        VehicleWearRegion.Front => Front,
        VehicleWearRegion.Rear => Rear,
        _ => Top,
    };

    /// <summary>
    /// Cleans the amounts before storing them. A region outside the named four lands in Top,
    /// matching the fallback in Get.
    /// </summary>
    public void Set(VehicleWearRegion region, VehicleWearAmounts amounts)
    {
        amounts = amounts.Sanitized();
        if (region == VehicleWearRegion.Left) Left = amounts;
        else if (region == VehicleWearRegion.Right) Right = amounts;
        else if (region == VehicleWearRegion.Front) Front = amounts;
        else if (region == VehicleWearRegion.Rear) Rear = amounts;
        else Top = amounts;
    }

    /// <summary>
    /// Replaces one kind and writes the region back whole, so the other two kinds keep their values
    /// but are clamped too. An unknown kind changes no amount.
    /// </summary>
    public void Set(VehicleWearRegion region, VehicleWearKind kind, float value) => Set(region, kind switch
    {
        VehicleWearKind.Dirt => Get(region) with { Dirt = value },
        VehicleWearKind.Scratches => Get(region) with { Scratches = value },
        VehicleWearKind.Rust => Get(region) with { Rust = value },
        _ => Get(region),
    });

    /// <summary>
    /// The five regions weigh the same whatever their size: dirt of 1 on Left alone averages 0.2.
    /// </summary>
    public readonly float Average(VehicleWearKind kind) =>
        (Left.Of(kind) + Right.Of(kind) + Front.Of(kind) + Rear.Of(kind) + Top.Of(kind)) / RegionOrder.Count;

    public readonly float Max(VehicleWearKind kind)
    {
        float most = 0;
        for (int index = 0; index < RegionOrder.Count; index++) most = Math.Max(most, Get(RegionOrder[index]).Of(kind));
        return most;
    }

    public readonly VehicleWearSettings Without(VehicleWearKind kind)
    {
        // The copy takes the zeros, so the value this is called on stays as it was.
        var copy = this;
        foreach (var region in RegionOrder) copy.Set(region, kind, 0);
        return copy;
    }
}
