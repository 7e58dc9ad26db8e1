namespace Vantor.Economy;

/// <summary>Puts the content of a club offer or gift into the player's storage.</summary>
public static class ClubItemDelivery
{
    /// <summary>False when any of it could not be handed over.</summary>
    public static bool Deliver(IEnumerable<string> contentIds, ItemAcquisitionSource source = ItemAcquisitionSource.Store)
    {
        bool complete = true;
        foreach (string id in contentIds?.Where(id => !string.IsNullOrWhiteSpace(id)) ?? [])
        {
            if (HandOver(id, source) != null) continue;
            Log.Warning($"[Club] '{id}' is not a crate item; nothing delivered.");
            complete = false;
        }
        return complete;
    }

    static OwnedItemData? HandOver(string id, ItemAcquisitionSource source) =>
        RimInventory.Grant(ContentRegistry.GetWheelById(id), source)
        ?? SteeringWheelInventory.Grant(ContentRegistry.GetSteeringWheelById(id), source)
        ?? HangerInventory.Grant(ContentRegistry.GetHangerById(id), source)
        ?? StickerInventory.Grant(ContentRegistry.GetStickerById(id), finishId: null, source);
}
