using Vantor.BodySculpt;

namespace Vantor.Car.Decals;

// Keeps patches on a body that has been sculpted.
public sealed partial class CarDecalRenderer
{
    Resident? _body;
    RenderBinding? _bodyBinding;
    bool _bodyBindingStale, _bodyStockPreview;
    uint _placedVersion, _shapeVersion;
    GeodesicDecalGenerator.ShapedSurface?[] _shapes = [];

    uint BodyVersion => _body.OrNull()?.State.ChangeVersion ?? 0;
    InfluenceCount BodyInfluences => _body.OrNull()?.Rig.influences ?? InfluenceCount.Two;

    /// <summary>Has the patches follow a body. One that is not warm keeps its factory shape and needs nothing.</summary>
    public void AttachBody(Resident? resident)
    {
        Resident? warm = resident.OrNull()?.IsWarm == true ? resident : null;
        if (warm == _body && !_bodyBindingStale) return;
        bool isNew = warm != _body;
        (_body, _bodyBindingStale, _shapes) = (warm, true, []);
        if (isNew) RebuildAll();
    }

    /// <summary>Shows the stickers on the factory shape while the player compares.</summary>
    public void SetBodyStockPreview(bool stock)
    {
        _bodyStockPreview = stock;
        FlushBody();
    }

    public void FlushBody()
    {
        if (_bodyBindingStale) RebuildBodyBinding();
        _bodyBinding?.SetStockPreview(_bodyStockPreview);
        _bodyBinding?.Flush();
    }

    public void ReuploadBody()
    {
        if (_bodyBindingStale) RebuildBodyBinding();
        _bodyBinding?.Flush(force: true);
    }

    /// <summary>Lays the artwork out anew after the body has changed its shape.</summary>
    public void Reshape()
    {
        if (BodyVersion == _placedVersion) return;
        RebuildAll();
        FlushBody();
    }

    /// <summary>What binds the corners of a surface to the sculpted body, if it is one.</summary>
    internal PackedPartBindings? BodyBindingsFor(CarDecalSurface surface) => surface.BindingsTo(_body);

    internal GeodesicDecalGenerator.ShapedSurface? ShapeFor(int index)
    {
        if (!_body.IsAlive() || GetSurface(index) is not { } surface) return null;
        if (_shapes.Length != SurfaceCount || _shapeVersion != BodyVersion)
            (_shapes, _shapeVersion) = (new GeodesicDecalGenerator.ShapedSurface?[SurfaceCount], BodyVersion);
        return _shapes[index] ??= GeodesicDecalGenerator.ShapeOf(surface, _body);
    }

    void RebuildAll()
    {
        _placedVersion = BodyVersion;
        for (int i = 0; i < Count; i++) Rebuild(i);
    }

    void RebuildBodyBinding()
    {
        _bodyBindingStale = false;
        _bodyBinding?.Dispose();
        _bodyBinding = null;
        if (!_body.IsAlive() || !_surfaces.IsAlive()) return;

        var byPart = new List<Material>[_body.Rig.parts.Length];
        for (int part = 0; part < byPart.Length; part++) byPart[part] = [];
        void Place(int surface, Material? material)
        {
            if (material != null && GetSurface(surface)?.BodyPart is { } part && (uint)part < byPart.Length) byPart[part].Add(material);
        }
        for (int i = 0; i < Count; i++) Place(placements[i].SurfaceIndex, _instances[i].Material);
        foreach (var hole in _holes) Place(hole.Patch.SurfaceIndex, hole.Material);
        if (Array.TrueForAll(byPart, static part => part.Count == 0)) return;
        try
        {
            _bodyBinding = new RenderBinding(_body.State, [.. byPart.Select(static part => part.ToArray())]);
        }
        catch (ArgumentException fault)
        {
            Log.Error("[Body Sculpt] Sticker materials could not be bound to the body: " + fault.Message);
        }
    }
}
