/*
 * Loads a rig's editing asset by name on request and keeps the latest one, so repeated calls for
 * the same rig return it without loading.
 */
using Vantor.BodySculpt;

namespace Vantor.Car.Look;

/// <summary>Holds the editing data of the one body that is being sculpted in the garage.</summary>
public static class BodySculptEditingLibrary
{
    public const string ResourceRoot = "BodySculpt/Editing/";

    static EditAsset? loaded;
    static string? loadedRig;

    static BodySculptEditingLibrary() => GameLoop.Resetting += Release;

    public static EditAsset? Load(RigAsset rig)
    {
        if (rig == null) return null;
        // The rig itself is compared too, since a name alone does not prove that it is the same
        // asset.
        if (loaded.IsAlive() && loadedRig == rig.Name && loaded.rig == rig) return loaded;
        // Dropped first, so a failed load leaves nothing cached.
        Release();
        if (Assets.Load<EditAsset>(ResourceRoot + rig.Name) is not { } asset) return null;
        if (asset.rig != rig)
        {
            Log.Error($"[Body Sculpt] {ResourceRoot}{rig.Name} belongs to a different rig asset. Re-copy the baked EditingData.");
            asset.DestroyNow();
            return null;
        }
        (loaded, loadedRig) = (asset, rig.Name);
        return asset;
    }

    public static void Release() => (loaded, loadedRig) = (null, null);
}
