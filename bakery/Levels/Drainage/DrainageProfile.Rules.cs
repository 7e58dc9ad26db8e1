/*
 * Checks a channel preset against a list of rules, each a pair of a result and the message for its
 * failure. Rules puts the general checks first, splices in those of the preset's family, with
 * ShallowL split by IsApron, and ends with pitch, setback and materials. Problem returns the first
 * failing text, so the order decides which message is seen; when all hold, the default pair makes
 * it null. The whole list is evaluated before Problem looks at it, so no rule may rely on an
 * earlier one having passed. BuildSection refuses a preset that has a problem.
 */
namespace Vantor.Bakery.Levels;

// What a channel must keep to if it is to be cast in concrete.
public sealed partial class DrainageProfile
{
    /// <summary>The first thing that is wrong with the preset; none when it is sound.</summary>
    public string Problem() => Rules().FirstOrDefault(rule => !rule.Holds).Text;

    /// <summary>
    /// Both limits are allowed: 0.15 passes for 0.15 to 0.6. NaN fails either comparison and so
    /// counts as outside, but the plain one-sided rules would let infinity through, which is why
    /// the finite check comes before them.
    /// </summary>
    static bool In(float value, float least, float most) => value >= least && value <= most;

    /// <summary>
    /// The lengths that must be finite. A new dimension belongs in this list too, or an infinite
    /// value could satisfy a rule with only a lower limit, as baseThickness does with at least
    /// 0.05. Some rules tie several of these together: a channel 0.5 m deep may have 30 mm walls,
    /// while one of 0.6 m needs 100 mm; an apron with a strip of 0.8 and an entry of 0.2 allows a
    /// stain up to 0.3 wide.
    /// </summary>
    float[] Dimensions =>
    [
        topClearWidth, bottomClearWidth, clearDepth, wallTopThickness, baseThickness, stripWidth, lowDepth, curbTopHeight, curbWidth,
        buriedDepth, stainWidth, modulePitch, jointWidth, defaultSetback, entryWidth, entryDepth, lidThickness, lidWidth, lidClearance,
    ];

    (bool Holds, string Text)[] Rules() =>
    [
        (!string.IsNullOrWhiteSpace(presetId), "missing presetId"),
        (!transverse || family == DrainageFamily.Covered, "a transverse crossing uses the covered family (one flush grate face)"),
        (Dimensions.All(float.IsFinite), "non-finite dimension"),
        .. family switch
        {
            DrainageFamily.Covered => CoveredRules(),
            DrainageFamily.OpenU => OpenRules(),
            DrainageFamily.ShallowL => IsApron ? ApronRules() : ShallowRules(),
            _ => [(false, $"unsupported family {family}")],
        },
        (modulePitch >= 0.2f && jointWidth >= 0f && jointWidth < 0.1f * modulePitch, "module pitch or joint width invalid"),
        (In(defaultSetback, 0f, 1f), "default setback outside 0..1 m"),
        (materialVariants is { Length: > 0 }, "no material variant"),
    ];

    (bool, string)[] CoveredRules() =>
    [
        (In(topClearWidth, 0.15f, 0.6f), "covered clear channel width outside 0.15..0.6 m"),
        (In(clearDepth, 0.15f, 0.8f), "covered clear depth below the lid outside 0.15..0.8 m"),
        (baseThickness >= 0.05f, "covered base thinner than 50 mm"),
        (In(lidThickness, 0.06f, 0.15f), "lid thickness outside 0.06..0.15 m"),
        (In(lidClearance, 0.001f, 0.005f), "lid side clearance outside 1..5 mm"),
        (LidBearing >= 0.04f, "lid bears less than 40 mm on each ledge (unsupported cover)"),
        (SeatPocketStart >= 0.03f, "outer top rail beside the seat pocket narrower than 30 mm"),
        (In(modulePitch, 0.3f, 1f), "lid pitch outside 0.3..1.0 m"),
        (In(jointWidth, 0.002f, 0.01f), "lid end gap outside 2..10 mm"),
    ];

    (bool, string)[] OpenRules() =>
    [
        (In(topClearWidth, 0.1f, 1.5f), "top clear width outside 0.1..1.5 m"),
        (bottomClearWidth > 0.05f && bottomClearWidth <= topClearWidth, "bottom clear width must be positive and not wider than the top"),
        (In(clearDepth, 0.05f, 1.5f), "clear depth outside 0.05..1.5 m"),
        (MathF.Min(wallTopThickness, baseThickness) >= 0.03f, "concrete thinner than 30 mm"),
        (clearDepth <= 0.5f || MathF.Min(wallTopThickness, baseThickness) >= 0.1f,
            "a channel deeper than 0.5 m needs walls and base of at least 100 mm"),
    ];

    (bool, string)[] ApronRules() =>
    [
        (!string.IsNullOrWhiteSpace(taperFromPresetId), "an apron needs taperFromPresetId (the shallow L it tapers from)"),
        (In(OuterWidth, 0.75f, 1.2f), "full apron width outside 0.75..1.2 m"),
        (In(entryWidth, 0.15f, 0.25f), "entry transition outside 0.15..0.25 m"),
        (entryDepth > 0f && entryDepth < lowDepth, "entry depth must be above the low line"),
        (In(lowDepth, 0.05f, 0.1f), "apron low point outside 0.05..0.10 m"),
        (In(lowDepth + curbTopHeight, 0.12f, 0.25f), "apron curb rise outside 0.12..0.25 m"),
        (In(curbWidth, 0.1f, 0.18f), "apron curb width outside 0.10..0.18 m"),
        (In(buriedDepth - lowDepth, 0.1f, 0.15f), "slab below the low line outside 0.10..0.15 m"),
        (stainWidth > 0f && stainWidth <= (stripWidth - entryWidth) / 2f,
            "stain width must be positive and at most half the collection surface"),
        (In(modulePitch, 2f, 4f), "cast seam pitch outside 2..4 m"),
    ];

    (bool, string)[] ShallowRules() =>
    [
        (In(stripWidth, 0.2f, 1f), "strip width outside 0.2..1.0 m (use an apron preset for wider)"),
        (In(lowDepth, 0.015f, 0.08f), "low point depth outside 0.015..0.08 m"),
        (In(curbTopHeight, 0.02f, 0.15f), "curb top outside 0.02..0.15 m above the rim"),
        (In(lowDepth + curbTopHeight, 0.06f, 0.12f), "curb rise from the low line outside 0.06..0.12 m"),
        (In(curbWidth, 0.05f, 0.3f), "curb width outside 0.05..0.3 m"),
        (buriedDepth >= lowDepth + 0.12f, "buried bottom less than 120 mm below the low line"),
        (stainWidth > 0f && stainWidth <= stripWidth / 2f, "stain width must be positive and at most half the strip"),
    ];
}
