/*
 * Holds the measurements of a roadside channel's cross-section and derives from them what a mesher
 * or a height query needs. The family decides which fields count: the shallow one is measured by
 * strip and curb, the others by clear width, walls and base. Heights along the section come from
 * SurfaceHeightAt, which has one form for the profile itself and one for an apron's ApronDims.
 * Dims makes those by blending a narrow profile into this one as the width grows. Profiles are
 * looked up in a catalog by presetId.
 */
namespace Vantor.Bakery.Levels;

public enum DrainageFamily { OpenU, ShallowL, Covered }

/// <summary>One cross-section of a roadside channel, in metres: x runs out from its road side, and y is 0 at its rim.</summary>
public sealed partial class DrainageProfile : Asset
{
    public const int SectionFaces = 5;

    /// <summary>An apron's section at one width. Depths count down from the rim; only the curb's top lies above it.</summary>
    public readonly record struct ApronDims(
        float width, float entryX, float entryY, float strip, float low, float curbTop, float curb, float buried, float stain);

    public string presetId = "clean-u-300";
    public DrainageFamily family = DrainageFamily.OpenU;
    public float topClearWidth = 0.3f, bottomClearWidth = 0.26f, clearDepth = 0.3f, wallTopThickness = 0.05f, baseThickness = 0.06f;
    public float stripWidth = 0.4f, lowDepth = 0.035f, curbTopHeight = 0.055f, curbWidth = 0.1f, buriedDepth = 0.155f, stainWidth = 0.08f;
    public string taperFromPresetId = "";
    public float entryWidth, entryDepth;
    public float lidThickness, lidWidth, lidClearance;
    public bool transverse;         // it crosses the road
    public float modulePitch = 0.6f, jointWidth = 0.005f, defaultSetback = 0.1f;
    public string[] materialVariants = ["clean"];
    public Material concreteMaterial;

    bool IsShallow => family == DrainageFamily.ShallowL;

    public bool IsApron => IsShallow && entryWidth > 0f;

    public float OuterWidth => IsShallow ? stripWidth + curbWidth : topClearWidth + 2f * wallTopThickness;

    /// <summary>
    /// Under a cover the lid's thickness comes on top of the clear depth, because the rim is level
    /// with the lid's top. An open channel with the default sizes gives 0.3, and DepthBelowRim then
    /// 0.36.
    /// </summary>
    public float InvertDepth => IsShallow ? lowDepth : family == DrainageFamily.Covered ? lidThickness + clearDepth : clearDepth;

    public float DepthBelowRim => IsShallow ? buriedDepth : InvertDepth + baseThickness;

    public float OuterHeight => IsShallow ? buriedDepth + curbTopHeight : DepthBelowRim;

    public float SeatPocketWidth => lidWidth + 2f * lidClearance;

    public float SeatPocketStart => (OuterWidth - SeatPocketWidth) / 2f;

    public float LidBearing => (lidWidth - topClearWidth) / 2f;

    public float EndBlockLength => IsShallow ? curbWidth : wallTopThickness;

    /// <summary>
    /// A third of the clear depth within limits: 0.3 gives 0.1, while 0.9 is held at 0.2.
    /// </summary>
    public float OutfallLintel => Math.Clamp(clearDepth / 3f, 0.06f, 0.2f);

    public Vector2 Mirror(Vector2 p) => new(OuterWidth - p.X, p.Y);

    /// <summary>
    /// The shallow strip falls evenly from 0 at the road to -lowDepth, then steps up to the curb at
    /// exactly stripWidth; by default x = 0.2 gives -0.0175. In the open channel both wall faces
    /// still count as rim.
    /// </summary>
    public float SurfaceHeightAt(float x) => family switch
    {
        DrainageFamily.OpenU => x > wallTopThickness && x < topClearWidth + wallTopThickness ? -clearDepth : 0f,
        DrainageFamily.ShallowL => x >= stripWidth ? curbTopHeight : -lowDepth * Maths.Clamp01(x / stripWidth),
        _ => 0f,
    };

    public static float SurfaceHeightAt(in ApronDims d, float x)
    {
        if (x >= d.strip) return d.curbTop;
        // Two slopes meet at entryX, both at -entryY, so the surface has no step there. The small
        // floors on the divisors keep a part of no width from dividing by zero.
        if (x <= d.entryX) return -d.entryY * Maths.Clamp01(x / MathF.Max(d.entryX, 1e-4f));
        return -Maths.Lerp(d.entryY, d.low, (x - d.entryX) / MathF.Max(d.strip - d.entryX, 1e-4f));
    }

    /// <summary>This apron on its way from the narrow channel that it tapers from to its full width.</summary>
    public ApronDims Dims(DrainageProfile narrow, float width, float fullWidth)
    {
        // Without a real difference in width there is nothing to blend, so t is 1 and the full
        // section is used.
        float spread = fullWidth - narrow.OuterWidth, t = spread <= 1e-5f ? 1f : Maths.Clamp01((width - narrow.OuterWidth) / spread);
        float Blend(float from, float to) => Maths.Lerp(from, to, t);

        // The narrow channel has no bend of its own, so one is placed at the same share of its
        // strip and, below, at the depth its straight slope has there. At t = 0 the section
        // therefore matches the narrow one exactly.
        float entryX = entryWidth * narrow.stripWidth / MathF.Max(stripWidth, 0.01f), curb = Blend(narrow.curbWidth, curbWidth);
        return new ApronDims(width, Blend(entryX, entryWidth), Blend(entryX * narrow.lowDepth / narrow.stripWidth, entryDepth),
            width - curb, Blend(narrow.lowDepth, lowDepth), Blend(narrow.curbTopHeight, curbTopHeight), curb,
            Blend(narrow.buriedDepth, buriedDepth), Blend(narrow.stainWidth, stainWidth));
    }
}

/// <summary>The channels that a level may use.</summary>
public sealed class DrainageCatalog : Asset
{
    public DrainageProfile[] profiles = [];

    public DrainageProfile Find(string presetId) => Data.Ids.FirstWith(profiles, presetId, profile => profile.presetId);
}
