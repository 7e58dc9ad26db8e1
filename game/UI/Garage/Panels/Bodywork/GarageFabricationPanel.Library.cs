/*
 * Fills the library with a card for each part of the open group and arms the part whose card is
 * pressed. BuildLibrary pairs shelf and cards by index, and SyncLibrary then paints the locks and
 * the armed mark whenever Sync runs with nothing selected. An armed part stays in the shared armed
 * field until a tap on the car places it.
 */
using System.Globalization;
using Vantor.Car;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The shelf of parts. Those of the catalogue open with the driver's level; shapes always are.
public sealed partial class GarageFabricationPanel
{
    [Authored] CatalogTab[] tabs = [];    // in the order of the groups
    [Authored] ScrollView library;
    [Authored] Template cardPrefab;

    /// <summary>
    /// Only grows: cards beyond the shelf are hidden and used again by a larger group.
    /// </summary>
    readonly List<PartGridCard> cards = [];
    FabricationPartDefinition[] shelf = [];
    FabricationGroup group;

    static string NameOf(FabricationPartDefinition? part) => part == null ? ""
        : Text("ui.garage.fabrication.part." + part.NumericId.ToString(CultureInfo.InvariantCulture), part.DisplayName);

    void BindLibrary()
    {
        // The tab's index is cast straight to the group, so the tabs must stand in the order of
        // the enum's values.
        foreach (var (index, tab) in tabs.Index()) Wire(tab.Button, () => ShowGroup((FabricationGroup)index));
    }

    void ShowGroup(FabricationGroup shown)
    {
        (group, armed) = (shown, null);
        BuildLibrary();
        Sync();
    }

    void BuildLibrary()
    {
        // Without a catalogue the shelf is empty and every card is hidden.
        shelf = [.. FabricationCatalog.Instance?.Parts.Where(part => part != null && part.Group == group) ?? []];
        while (cards.Count < shelf.Length) AddCard();
        foreach (var (slot, card) in cards.Index())
        {
            card.Node.Active = slot < shelf.Length;
            if (slot >= shelf.Length) continue;
            card.SetDetails(null, NameOf(shelf[slot]));
            card.SetArtwork(shelf[slot].Icon);
        }
        library.Stop();
        library.Content.Position = library.Content.Position.WithX(0);
    }

    void AddCard()
    {
        // The handler keeps the slot and not the part, so a card that is used again arms whatever
        // the shelf holds there when it is pressed.
        int slot = cards.Count;
        var card = cardPrefab.Instantiate<PartGridCard>(library.Content.Node);
        Wire(card.Button, () => Arm(shelf[slot]));
        cards.Add(card);
    }

    /// <summary>
    /// With no owned car in the garage nothing is locked.
    /// </summary>
    int RequiredLevel(FabricationPartDefinition part) => Garage.InventoryOwnedCar == null ? ContentLocks.Unlocked
        : ContentLocks.RequiredLevelForFabricationPart(part.NumericId, part.IsAuthored);

    /// <summary>
    /// Pressing the armed part again disarms it. A locked one only opens the offer, and after the
    /// lock is lifted the part must still be pressed to arm it.
    /// </summary>
    void Arm(FabricationPartDefinition part)
    {
        int level = RequiredLevel(part);
        if (ContentLocks.IsUnlocked(level))
        {
            (armed, selected, hint) = (armed == part ? null : part, None, null);
            Sync();
            return;
        }
        LockedContentNotice.OfferSkip(
            level, $"The {NameOf(part)} part", NameOf(part), silverPrice: 0, () =>
            {
                ContentLocks.Lift(ContentLocks.FabricationPartKey, part.NumericId.ToString(CultureInfo.InvariantCulture));
                BuildLibrary();
                Sync();
                return true;
            }, note: "Free to place on any car, as many times as the build budget allows.", icon: part.Icon);
    }

    void Disarm()
    {
        (armed, hint) = (null, null);
        Sync();
    }

    void SyncLibrary()
    {
        foreach (var (index, tab) in tabs.Index()) tab.SetSelected((FabricationGroup)index == group);
        // Zip ends with the shorter list, so the hidden cards past the shelf are left alone.
        foreach (var (part, card) in shelf.Zip(cards))
        {
            int level = RequiredLevel(part);
            bool open = ContentLocks.IsUnlocked(level);
            card.SetPart(open ? PartGridCard.State.None : PartGridCard.State.Locked, ContentLocks.Label(level), part == armed, copies: 0);
        }
    }
}
