using Vantor.Data;
using Vantor.Story;

namespace Vantor.Race;

/// <summary>Brings the running game in line with a save that has been replaced under it.</summary>
public static class SaveStateManager
{
    public static void FlushRuntimeCaches()
    {
        GarageCustomizationStore.InvalidateCache();
        SelectionState.InvalidateCache();
        StorySave.NotifyReplacedFromTools();
    }

    public static void ReloadGame()
    {
        if (Scenes.ActiveName.Length > 0) Scenes.Load(Scenes.ActiveName);
    }
}
