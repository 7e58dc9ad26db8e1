using Vantor.BodySculpt;
using Vantor.Car.Look;

namespace Vantor.Car.Decals;

/// <summary>One sub-mesh of a car's skin. What it answers is about its rest shape, not the sculpted one.</summary>
public sealed partial class CarDecalSurface
{
    /// <summary>
    /// Everything is measured and cut on the version that races, so that nothing moves when another is shown. Shaders bridge the little
    /// that they differ.
    /// </summary>
    public const CarDetailLevel Version = CarDetailLevel.Race;

    const string Window = "Window", Glass = "Glass";

    public string Label = "Surface";
    public MeshRenderer Holder;
    public int Submesh;

    /// <summary>The sculpted part that this mesh is, or -1.</summary>
    public int BodyPart = -1;

    GeodesicDecalGenerator.SurfaceData? data;

    public Node Transform => Holder.OrNull()?.Node!;

    public Mesh? SharedMesh => Holder.IsAlive() ? CarDetail.MeshOf(Holder, Version).OrNull() : null;

    public bool IsValid => SharedMesh != null;

    /// <summary>Whether stickers may go here. Glass is marked by its label or its material's name.</summary>
    public bool IsPaint
    {
        get
        {
            if (!Holder.IsAlive() || Names(Label, Window)) return false;
            string? material = Submesh >= 0 && Submesh < Holder.Materials.Length ? Holder.Materials[Submesh]?.Name : null;
            return !Names(material, Window) && !Names(material, Glass);
        }
    }

    public GeodesicDecalGenerator.SurfaceData? Data =>
        SharedMesh is not { } mesh ? null
        : data?.Mesh == mesh && data.AskedSubmesh == Submesh ? data
        : data = GeodesicDecalGenerator.GetSurfaceData(mesh, Submesh);

    /// <summary>The place of its first triangle in the whole mesh.</summary>
    public int TriangleOffset => SharedMesh is { SubMeshes: { Length: > 0 } parts } ? parts[Math.Clamp(Submesh, 0, parts.Length - 1)].FirstIndex / 3 : 0;

    public int TriangleCount => (Data?.Triangles.Length ?? 0) / 3;

    /// <summary>What ties its corners to a body that can be reshaped.</summary>
    public PackedPartBindings? BindingsTo(Resident? body) => body.OrNull()?.Rig.BindingsOf((int)Version)?.Of(BodyPart);

    /// <summary>Cuts the patch of a sticker out of this surface.</summary>
    /// <param name="reuse">A mesh to fill again.</param>
    public Mesh? Generate(
        DecalPlacement placement, float normalOffset, PackedPartBindings? bodyBindings, InfluenceCount influences, Mesh? reuse = null,
        GeodesicDecalGenerator.ShapedSurface? shape = null) =>
        Data is not { } surface ? null : GeodesicDecalGenerator.Generate(surface, new GeodesicDecalGenerator.DecalRequest
        {
            TriangleIndex = placement.TriangleIndex,
            Barycentric = placement.Barycentric,
            RotationDegrees = placement.RotationDegrees,
            FlipHorizontal = placement.FlipHorizontal,
            Width = placement.Width,
            Height = placement.Height,
            NormalOffset = normalOffset,
            BodyBindings = bodyBindings,
            BodyInfluences = influences,
            Shape = shape,
        }, reuse);

    static bool Names(string? text, string what) => text?.Contains(what, StringComparison.OrdinalIgnoreCase) == true;
}
