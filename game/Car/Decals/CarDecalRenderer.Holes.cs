/*
 * Keeps one node, renderer and material for each exhaust opening shown on the body.
 * SetExhaustHoles compares the wanted patches with _holes and, if they differ, clears and builds
 * anew. Both changes mark the body binding stale, and the next FlushBody or ReuploadBody then
 * binds the new materials to the sculpted body.
 */
namespace Vantor.Car.Decals;

// The openings that exhaust pipes leave the body by.
public sealed partial class CarDecalRenderer
{
    const string HoleName = "ExhaustExitHole";

    readonly List<HoleInstance> _holes = [];

    readonly record struct HoleInstance(Node Node, MeshRenderer Renderer, Material Material, ExhaustExitHoles.Patch Patch);

    /// <summary>Shows these openings and no others. Without any, the car pays nothing.</summary>
    public void SetExhaustHoles(IReadOnlyList<ExhaustExitHoles.Patch> patches, Material? material)
    {
        // No patches and no holes also count as the same, so nothing is touched.
        if (SameHoles(patches)) return;
        ClearExhaustHoles();
        _bodyBindingStale = true;
        foreach (var patch in patches)
        {
            if (material == null || !patch.Mesh.IsAlive() || GetSurface(patch.SurfaceIndex) is not { } surface)
            {
                // No HoleInstance will hold this patch, so an owned mesh has to be destroyed here.
                if (patch.Owned) patch.Mesh?.Destroy();
                continue;
            }
            var node = new Node(HoleName, surface.Transform) { Layer = surface.Transform.Layer };
            var own = material.Copy();
            own.Name += " (Instance)";
            var renderer = AddPatchRenderer(node, surface, patch.Mesh, own);
            renderer.Enabled = !_patchesHidden;
            _holes.Add(new HoleInstance(node, renderer, own, patch));
        }
    }

    public void ClearExhaustHoles()
    {
        // The |= keeps a mark that was already set.
        _bodyBindingStale |= _holes.Count > 0;
        foreach (var hole in _holes)
        {
            ExhaustExitHoles.DestroyObject(hole.Node);
            ExhaustExitHoles.DestroyObject(hole.Material);
            if (hole.Patch.Owned) ExhaustExitHoles.DestroyObject(hole.Patch.Mesh);
        }
        _holes.Clear();
    }

    /// <summary>
    /// Counts are compared first, which keeps the index within the list. A node destroyed elsewhere
    /// forces a rebuild.
    /// </summary>
    bool SameHoles(IReadOnlyList<ExhaustExitHoles.Patch> patches) => patches?.Count == _holes.Count
        && _holes.Index().All(entry => entry.Item.Node.IsAlive()
            && entry.Item.Patch.Mesh == patches[entry.Index].Mesh && entry.Item.Patch.SurfaceIndex == patches[entry.Index].SurfaceIndex);
}
