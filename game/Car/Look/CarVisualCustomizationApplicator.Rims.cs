/*
 * Recolours the faces and lips of a car's rims by writing shader values into copies of the rim
 * materials. The public calls differ in what they write and pass that as a callback to
 * ApplyRimMaterials, which walks the renderers under a root, picks rim slots by material name and
 * swaps in writable copies. A RimInstanceOwner on the same root lists those copies, so a later
 * pass reuses them and they are destroyed with it. A car therefore needs the same root in every
 * call, as another root would keep its own list and copy the copies.
 */
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// The paint of rim faces and lips.
public static partial class CarVisualCustomizationApplicator
{
    const string RimSuffix = " [Rim Instance]";

    static class RimIds
    {
        public static readonly ShaderId FinishA = "_RimFinishA", FinishB = "_RimFinishB";
        public static readonly ShaderId AccentColor = "_AccentColor", AccentFollowsBase = "_AccentFollowsBase";
        public static readonly ShaderId AccentOwnFinish = "_AccentOwnFinish";
        public static readonly ShaderId AccentFinishA = "_AccentFinishA", AccentFinishB = "_AccentFinishB";
    }

    /// <summary>Keeps the rim materials that were copied for one car, and destroys them with it.</summary>
    public sealed class RimInstanceOwner : Component
    {
        /// <summary>
        /// Also the record by which WritableRim tells a copy from a shared source, so a material
        /// belongs here only if this root may write to it and destroy it.
        /// </summary>
        public readonly List<Material> clones = new(2);

        protected override void OnDestroy()
        {
            foreach (var clone in clones) clone.OrNull()?.Destroy();
            clones.Clear();
        }
    }

    /// <summary>
    /// The name is the sole mark of a rim, in any letter case, so a copy has to keep it to be found
    /// by the next pass.
    /// </summary>
    public static bool IsRimMaterial([NotNullWhen(true)] Material? material) => material != null
        && (material.Name.Contains("GenericRim", StringComparison.OrdinalIgnoreCase)
            || material.Name.Contains("RimMat", StringComparison.OrdinalIgnoreCase));

    public static void ApplyRimFinish(CarController_V2 car, PaintPreset finish, Color color) =>
        ApplyRimFinish(car.OrNull()?.Node, finish, color);

    public static void ApplyRimFinish(Node root, PaintPreset finish, Color color, RimLip lip) => ApplyRimMaterials(root, rim =>
    {
        WriteFace(rim, finish, color);
        WriteLip(rim, lip.Mode, lip.Color.Color, lip.Finish);
    });

    /// <summary>Without an accent colour the lip stays as it is.</summary>
    public static void ApplyRimFinish(Node? root, PaintPreset finish, Color color, Color? accent = null, PaintPreset? accentFinish = null) =>
        ApplyRimMaterials(root, rim =>
        {
            WriteFace(rim, finish, color);
            if (accent is { } lipColor) WriteLip(rim, RimLipMode.Custom, lipColor, accentFinish);
        });

    public static void ApplyRimLip(Node root, Color color, PaintPreset? finish = null) =>
        ApplyRimMaterials(root, rim => WriteLip(rim, RimLipMode.Custom, color, finish));

    /// <summary>Dresses the stand of a rim on a shop's shelf in that rim's material.</summary>
    public static void MatchRimHouseMaterial(Node wheelRoot, Node rimHouseRoot)
    {
        if (wheelRoot == null || rimHouseRoot == null) return;
        // The stand's own renderers are left out, or its old material could be found first and be
        // put back onto itself.
        var rim = wheelRoot.FindAllInChildren<Renderer>().Where(renderer => !renderer.Node.IsWithin(rimHouseRoot))
            .SelectMany(renderer => renderer.Materials).FirstOrDefault(IsRimMaterial);
        if (rim == null) return;
        // The material is shared, not copied. Empty slots stay empty.
        foreach (var renderer in rimHouseRoot.FindAllInChildren<Renderer>())
            renderer.Materials = [.. renderer.Materials.Select(material => material == null ? null : rim)];
    }

    /// <summary>Each rim material is copied once for all wheels that share it, and copies from an earlier pass are written again.</summary>
    static void ApplyRimMaterials(Node? root, Action<Material> write)
    {
        if (!root.IsAlive()) return;
        var replacements = new Dictionary<Material, Material>();
        foreach (var renderer in root.FindAllInChildren<Renderer>())
        {
            Material Replace(Material source)
            {
                // The map spans all renderers of the pass: four wheels that share one source cause
                // one copy and one write, and end up with the same copy.
                if (replacements.TryGetValue(source, out var target)) return target;
                write(target = WritableRim(root, source));
                return replacements[source] = target;
            }

            // The slots may still be the array of the wheel template that they were taken from.
            if (renderer.Materials.Any(IsRimMaterial))
                renderer.Materials = [.. renderer.Materials.Select(material => IsRimMaterial(material) ? Replace(material) : material)];
        }
    }

    static Material WritableRim(Node root, Material source)
    {
        var clones = root.GetOrAdd<RimInstanceOwner>().clones;
        // A copy from an earlier pass is its own target, so repainting adds no further materials.
        if (clones.Contains(source)) return source;
        clones.Add(CopyOf(source, RimSuffix));
        return clones[^1];
    }

    static void WriteFace(Material rim, PaintPreset finish, Color color)
    {
        Write(rim, PaintIds.BaseColor, color);
        WriteFinish(rim, finish, RimIds.FinishA, RimIds.FinishB);
    }

    static void WriteLip(Material rim, RimLipMode mode, Color color, PaintPreset? finish)
    {
        if (mode == RimLipMode.Factory || !rim.Has(RimIds.AccentColor)) return;
        bool isCustom = mode == RimLipMode.Custom;
        // Custom without a finish writes 0, 0 and the colour. Custom with a finish writes 0, 1,
        // the colour and the packed finish. A mode that is neither Custom nor Factory writes 1 and
        // 0 and leaves the stored accent colour and finish alone.
        Write(rim, RimIds.AccentFollowsBase, isCustom ? 0 : 1);
        Write(rim, RimIds.AccentOwnFinish, isCustom && finish != null ? 1 : 0);
        if (!isCustom) return;
        Write(rim, RimIds.AccentColor, color);
        if (finish is { } own) WriteFinish(rim, own, RimIds.AccentFinishA, RimIds.AccentFinishB);
    }

    static void WriteFinish(Material rim, PaintPreset finish, ShaderId first, ShaderId second)
    {
        PackFinish(finish, linear: false, out var a, out var b);
        Write(rim, first, a);
        Write(rim, second, b);
    }
}
