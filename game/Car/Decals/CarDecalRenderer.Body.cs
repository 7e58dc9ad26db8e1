using Vantor.BodySculpt;

namespace Vantor.Car.Decals;

// Keeps patches on a body that has been sculpted.
public sealed partial class CarDecalRenderer
{
    Resident body;
    RenderBinding bodyBinding;
    bool bodyBindingStale, bodyStockPreview;
    uint placedVersion, shapeVersion;
    GeodesicDecalGenerator.ShapedSurface[] shapes = [];

    uint BodyVersion => body.OrNull()?.State.ChangeVersion ?? 0;
    InfluenceCount BodyInfluences => body.OrNull()?.Rig.influences ?? InfluenceCount.Two;

    /// <summary>Has the patches follow a body. One that is not warm keeps its factory shape and needs nothing.</summary>
    public void AttachBody(Resident resident)
    {
        Resident warm = resident.OrNull()?.IsWarm == true ? resident : null;
        if (warm == body && !bodyBindingStale) return;
        bool isNew = warm != body;
        (body, bodyBindingStale, shapes) = (warm, true, []);
        if (isNew) RebuildAll();
    }

    /// <summary>Shows the stickers on the factory shape while the player compares.</summary>
    public void SetBodyStockPreview(bool stock)
    {
        bodyStockPreview = stock;
        FlushBody();
    }

    public void FlushBody()
    {
        if (bodyBindingStale) RebuildBodyBinding();
        bodyBinding?.SetStockPreview(bodyStockPreview);
        bodyBinding?.Flush();
    }

    public void ReuploadBody()
    {
        if (bodyBindingStale) RebuildBodyBinding();
        bodyBinding?.Flush(force: true);
    }

    /// <summary>Lays the artwork out anew after the body has changed its shape.</summary>
    public void Reshape()
    {
        if (BodyVersion == placedVersion) return;
        RebuildAll();
        FlushBody();
    }

    /// <summary>What binds the corners of a surface to the sculpted body, if it is one.</summary>
    internal PackedPartBindings BodyBindingsFor(CarDecalSurface surface) => surface.BindingsTo(body);

    internal GeodesicDecalGenerator.ShapedSurface ShapeFor(int index)
    {
        if (!body.IsAlive() || GetSurface(index) is not { } surface) return null;
        if (shapes.Length != SurfaceCount || shapeVersion != BodyVersion)
            (shapes, shapeVersion) = (new GeodesicDecalGenerator.ShapedSurface[SurfaceCount], BodyVersion);
        return shapes[index] ??= GeodesicDecalGenerator.ShapeOf(surface, body);
    }

    void RebuildAll()
    {
        placedVersion = BodyVersion;
        for (int i = 0; i < Count; i++) Rebuild(i);
    }

    void RebuildBodyBinding()
    {
        bodyBindingStale = false;
        bodyBinding?.Dispose();
        bodyBinding = null;
        if (!body.IsAlive() || !surfaces.IsAlive()) return;

        var byPart = new List<Material>[body.Rig.parts.Length];
        for (int part = 0; part < byPart.Length; part++) byPart[part] = [];
        void Place(int surface, Material material)
        {
            if (material != null && GetSurface(surface)?.BodyPart is { } part && (uint)part < byPart.Length) byPart[part].Add(material);
        }
        for (int i = 0; i < Count; i++) Place(placements[i].SurfaceIndex, instances[i].Material);
        foreach (var hole in holes) Place(hole.Patch.SurfaceIndex, hole.Material);
        if (Array.TrueForAll(byPart, static part => part.Count == 0)) return;
        try
        {
            bodyBinding = new RenderBinding(body.State, [.. byPart.Select(static part => part.ToArray())]);
        }
        catch (ArgumentException fault)
        {
            Log.Error("[Body Sculpt] Sticker materials could not be bound to the body: " + fault.Message);
        }
    }
}
