/*
 * Swaps the materials of large renderers for copies with the exact-headlight property set. Apply
 * walks a node's renderers and Promote decides for each material, sharing one copy per source
 * through exactClones.
 */
namespace Vantor.Rendering;

/// <summary>Has large props take the headlights at every pixel, since light from their few vertices would smear a narrow beam.</summary>
public static class VantorHeadlightPropSizing
{
    public const float SmallAxisLimit = 1;    // metres
    public const string ExactProperty = "_VantorHeadlightExact";

    static readonly ShaderId ExactId = ExactProperty;
    static readonly Dictionary<Material, Material> exactClones = [];

    static VantorHeadlightPropSizing() => GameLoop.Resetting += exactClones.Clear;

    /// <summary>
    /// Judged by the longest side: exactly 1 m is no longer small.
    /// </summary>
    public static bool IsSmall(Vector3 size) => size.Largest < SmallAxisLimit;

    /// <summary>Answers how many renderers were given other materials.</summary>
    public static int Apply(Node root)
    {
        int swapped = 0;
        foreach (var renderer in root?.FindAllInChildren<Renderer>() ?? [])
        {
            if (renderer is ParticleSystem || IsSmall(renderer.WorldBounds.Size)) continue;
            Material?[] promoted = Array.ConvertAll(renderer.Materials, Promote);
            // Unchanged lists are not assigned, and do not count as swapped.
            if (promoted.SequenceEqual(renderer.Materials)) continue;
            renderer.Materials = promoted;
            swapped++;
        }
        return swapped;
    }

    public static Material? Promote(Material? source)
    {
        // Null, materials without the property and those already exact come back as they are, so a
        // second Apply does not copy the copies.
        if (source?.Has(ExactId) != true || source.Properties.GetFloat(ExactId) > 0.5f) return source;
        if (VantorReceiverTiers.ClassOf(source) != ReceiverClass.ApproxVertex) return source;
        // A copy that has been destroyed counts as missing and is made anew.
        if (exactClones.GetValueOrDefault(source).OrNull() is { } known) return known;

        var clone = source.Copy();
        clone.Name += " (exact headlight)";
        clone.Properties.Set(ExactId, 1);
        return exactClones[source] = clone;
    }

    /// <summary>
    /// Renderers are not given their source materials back, so props that use the copies must be
    /// gone first.
    /// </summary>
    public static void ReleaseClones()
    {
        foreach (var clone in exactClones.Values) clone.OrNull()?.Destroy();
        exactClones.Clear();
    }
}
