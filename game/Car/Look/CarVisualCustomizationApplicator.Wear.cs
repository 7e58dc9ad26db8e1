/*
 * Puts dirt, scratches and rust on a car by writing amounts per side, textures and a mapping frame
 * into its materials. ApplyWear goes through the renderer slots, asks NeedsWearUpdate whether a
 * slot is concerned, gets a material to write to from PaintInstanceOwner, and fills it through
 * ApplyWearToMaterial and WriteWearFrame. The frame comes from one body mesh, so that separate
 * parts share one pattern space. Textures are loaded on demand and kept in static fields that all
 * cars share.
 */
using Vantor.Car.Decals;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// Dirt, scratches and rust.
public static partial class CarVisualCustomizationApplicator
{
    public const string WearMaskResourceFolder = "VehicleWear/";
    public const string FallbackWearMaskName = "VehicleWearMask", WearDetailName = "VehicleWearDetail";

    const float UnseenWear = 0.001f;

    /// <summary>
    /// A null value is a remembered miss, so a mask that failed to load is not looked for again.
    /// </summary>
    static readonly Dictionary<string, Texture?> WearMasks = new(StringComparer.OrdinalIgnoreCase);
    static readonly HashSet<string> MissingWearMasks = new(StringComparer.OrdinalIgnoreCase);
    static Texture? wearDetail;

    static class WearIds
    {
        /// <summary>By <see cref="VehicleWearKind"/>.</summary>
        public static readonly (ShaderId Sides, ShaderId Top)[] Amounts =
            [("_DirtBySide", "_DirtTop"), ("_ScratchesBySide", "_ScratchesTop"), ("_RustBySide", "_RustTop")];

        public static readonly ShaderId[] ToCar = ["_WearToCar0", "_WearToCar1", "_WearToCar2"];
        public static readonly ShaderId Seed = "_WearPatternSeed", Mask = "_WearMask", Detail = "_WearDetail";
        public static readonly ShaderId CarSize = "_WearCarSize", Receives = "_ReceiveVehicleDirt";
    }

    /// <summary>A car that is clean and stays so keeps its materials untouched.</summary>
    public static void ApplyWear(CarController_V2? car, VehicleWearSettings settings)
    {
        if (!car.IsAlive()) return;
        settings = settings.Sanitized();
        car.Node.FindInChildren<VehicleWearController>()?.SetSettings(settings, applyImmediately: false);
        var renderers = car.Node.FindAllInChildren<Renderer>();
        // A clean build needs neither texture nor frame, so both stay null. The loop still runs,
        // to overwrite amounts left by an earlier build.
        var (mask, body) = settings.HasAnyWear ? (GetWearMask(ResolveWearMaskId(car)), FindWearBody(renderers, car.Node)) : default;
        foreach (var renderer in renderers)
        {
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
            {
                // Has to come before Own, or a clean car would be given materials of its own for
                // nothing.
                if (!NeedsWearUpdate(renderer.Materials[slot], settings)) continue;
                var material = PaintInstanceOwner.Own(car.Node, renderer, slot);
                ApplyWearToMaterial(material, settings, mask);
                WriteWearFrame(material, renderer, body);
            }
        }
        CarDecalRenderer.Find(car.Node)?.RefreshLighting();
    }

    public static void ApplyWearToMaterial(Material? material, VehicleWearSettings settings, Texture? mask)
    {
        if (material == null) return;
        settings = settings.Sanitized();
        // The index is cast to the kind, so Amounts must keep the order of the enum. The vector
        // holds left, right, front and rear as x, y, z and w.
        for (int index = 0; index < WearIds.Amounts.Length; index++)
        {
            var kind = (VehicleWearKind)index;
            Write(material, WearIds.Amounts[index].Sides,
                new Vector4(settings.Left.Of(kind), settings.Right.Of(kind), settings.Front.Of(kind), settings.Rear.Of(kind)));
            Write(material, WearIds.Amounts[index].Top, settings.Top.Of(kind));
        }
        Write(material, WearIds.Seed, settings.PatternSeed);
        if (settings.HasAnyWear)
        {
            if (mask != null && material.Has(WearIds.Mask)) material.Properties.Set(WearIds.Mask, mask);
            if (material.Has(WearIds.Detail) && GetWearDetail() is { } detail) material.Properties.Set(WearIds.Detail, detail);
        }
        VehicleLiteMaterials.SyncKeywords(material);
    }

    /// <summary>For a material that its caller has copied itself.</summary>
    public static void ApplyWearToMaterial(Material material, VehicleWearSettings settings, string? carId, Renderer? renderer)
    {
        ApplyWearToMaterial(material, settings, settings.HasAnyWear ? GetWearMask(carId) : null);
        if (!settings.HasAnyWear || renderer == null) return;
        // Outside a car the topmost node serves as the root under which a body is looked for.
        WriteWearFrame(material, renderer, FindWearBody(renderer.Node.FindInParents<CarController_V2>()?.Node ?? renderer.Node.Root));
    }

    /// <summary>Lets every part place its wear in one box round the body: x from -1 to 1, y and z from 0 to 1.</summary>
    public static void WriteWearFrame(Material? material, Renderer renderer, Renderer? body)
    {
        if (material?.Has(WearIds.ToCar[0]) != true || WearMesh(body) is not { Bounds: var box }) return;
        // X is divided by half the width because it runs both ways from the centre; y and z use
        // the full size from their minimum. In a box of x -0.9 to 0.9, y 0.2 to 1.4 and z -2 to 2,
        // the point (0.9, 0.8, 0) becomes (1, 0.5, 0.5). The floor of 0.01 keeps a flat mesh from
        // causing a division by zero.
        Vector3 size = Vector3.Max(box.Size.WithX(box.Extents.X), new Vector3(0.01f));
        Matrix4x4 toBody = renderer == body ? Matrix4x4.Identity : renderer.Node.LocalToWorld * body!.Node.WorldToLocal;
        Matrix4x4 toBox = toBody * Matrix4x4.CreateTranslation(-box.Min.WithX(box.Center.X)) * Matrix4x4.CreateScale(Vector3.One / size);
        // The matrix multiplies row vectors, so a box coordinate is the dot product of (x, y, z,
        // 1) with one column, and one column goes into each vector.
        for (int axis = 0; axis < WearIds.ToCar.Length; axis++)
            Write(material, WearIds.ToCar[axis], new Vector4(toBox[0, axis], toBox[1, axis], toBox[2, axis], toBox[3, axis]));
        Write(material, WearIds.CarSize, new Vector4(size, 1));
    }

    /// <summary>
    /// Largest goes by the vertex count of the race mesh, and a renderer without one ranks last.
    /// The result is null if nothing qualifies.
    /// </summary>
    public static Renderer? FindWearBody(Node root) => FindWearBody(root.FindAllInChildren<Renderer>(), root);

    /// <summary>The largest painted mesh that is no spoiler.</summary>
    public static Renderer? FindWearBody(IEnumerable<Renderer> renderers, Node root) => renderers
        .Where(renderer => renderer?.Materials.Any(IsBodyColorMaterial) == true && !IsSpoiler(renderer.Node, root))
        .MaxBy(renderer => WearMesh(renderer)?.VertexCount);

    /// <summary>Always the race version, so that the marks stay in place whichever version is shown.</summary>
    public static Mesh? WearMesh(Renderer? renderer) => renderer is MeshRenderer art ? CarDetail.MeshOf(art, CarDetailLevel.Race) : null;

    /// <summary>
    /// An id that is blank or "fallback" names no car, so the node's name steps in: "Falcon(Clone)"
    /// gives "Falcon".
    /// </summary>
    public static string ResolveWearMaskId(CarController_V2 car) =>
        string.IsNullOrWhiteSpace(car.AppliedDefinitionId) || car.AppliedDefinitionId.Equals("fallback", StringComparison.OrdinalIgnoreCase)
            ? car.Node.Name.Split("(Clone)")[0].Trim()
            : car.AppliedDefinitionId;

    public static Texture? GetWearMask(string? carId)
    {
        string key = string.IsNullOrWhiteSpace(carId) ? FallbackWearMaskName : carId.Trim();
        if (WearMasks.TryGetValue(key, out var known)) return known;

        var mask = Assets.Load<Texture>(WearMaskResourceFolder + key);
        // The recursion goes one level deep, since the fallback key cannot enter this branch. Its
        // result is then stored under the car's key too, which saves the next call the failed
        // load.
        if (mask == null && !key.Equals(FallbackWearMaskName, StringComparison.OrdinalIgnoreCase))
        {
            ReportMissing(key, $"Per-car wear field '{key}'");
            mask = GetWearMask(FallbackWearMaskName);
        }
        if (mask == null) ReportMissing(FallbackWearMaskName, "Fallback wear field");
        return WearMasks[key] = mask;
    }

    public static Texture? GetWearDetail()
    {
        // Unlike a mask, a missing tile is looked for again at the next call, though its error is
        // logged once.
        wearDetail ??= Assets.Load<Texture>(WearMaskResourceFolder + WearDetailName);
        if (wearDetail == null) ReportMissing(WearDetailName, "Shared detail tile");
        return wearDetail;
    }

    /// <summary>
    /// A material without the Receives switch counts as willing; with it, the value must exceed
    /// 0.5.
    /// </summary>
    public static bool SupportsVehicleWear([NotNullWhen(true)] Material? material) => material != null
        && material.Has(WearIds.Amounts[0].Sides) && material.Has(WearIds.Amounts[0].Top) && material.Has(WearIds.Detail)
        && (!material.Has(WearIds.Receives) || material.Properties.GetFloat(WearIds.Receives) > 0.5f);

    public static bool NeedsWearUpdate(Material? material, VehicleWearSettings settings)
    {
        if (!SupportsVehicleWear(material)) return false;
        // A material with neither scratches nor rust reacts to dirt alone, so a build of pure rust
        // leaves it be. The second test in each branch catches materials that still carry earlier
        // wear and have to be cleaned.
        return material.Has(WearIds.Amounts[1].Sides) || material.Has(WearIds.Amounts[2].Sides)
            ? settings.HasAnyWear || MaterialHasAppliedWear(material)
            : settings.Max(VehicleWearKind.Dirt) > UnseenWear || MaterialHasAppliedDirt(material);
    }

    /// <summary>
    /// The four sides count together: 0.0006 on each gives a length of 0.0012, which is above the
    /// threshold.
    /// </summary>
    public static bool MaterialHasAppliedDirt(Material material) =>
        material.Properties.GetVector(WearIds.Amounts[0].Sides).Length() > UnseenWear
        || material.Properties.GetFloat(WearIds.Amounts[0].Top) > UnseenWear;

    public static bool MaterialHasAppliedWear(Material material) => VehicleLiteMaterials.HasAnyWear(material);

    static void ReportMissing(string key, string what)
    {
        if (MissingWearMasks.Add(key)) Log.Error($"[VehicleWear] {what} is missing.");
    }
}
