/*
 * Builds the popups behind a tapped part or coupon and the buttons that lead on into the garage.
 * Refresh and ShowParts hand OpenCouponSheet and OpenItemSheet to the grids as tap handlers. The
 * part sheet reads its group afresh, marks its copies as seen, and turns the output of DetailLines
 * into styled text. The buttons go through MenuNavigator and take along GarageCarId, which depends
 * on the request the screen was opened with.
 */
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Storage;

// What a tapped part or coupon says about itself, and the way from there into the garage.
public sealed partial class StorageScreenView
{
    /// <summary>
    /// Setting is the key read from the item, Id the end of the localization key. The sheet lists
    /// them in this order.
    /// </summary>
    static readonly (string Setting, string Id, string English)[] TireLines =
    [
        (TireInventory.WidthSetting, "front_width", "FRONT WIDTH"),
        (TireInventory.AspectSetting, "front_profile", "FRONT PROFILE"),
        (TireInventory.RearWidthSetting, "rear_width", "REAR WIDTH"),
        (TireInventory.RearAspectSetting, "rear_profile", "REAR PROFILE"),
    ];

    [Authored] Template itemSheetPrefab;

    static string OpenInGarage => Word("open_garage", "OPEN IN GARAGE");
    /// <summary>
    /// Null unless the screen was opened from the garage, even if the request names an active car.
    /// </summary>
    string? GarageCarId => context.FromGarage ? context.ActiveCarInstanceId : null;

    /// <summary>
    /// Splits at the first colon and drops it: "OWNED: 3" becomes a faint "OWNED", two spaces and
    /// "3". A line with no colon, such as a car's name, or with one at its very start stays as it
    /// is.
    /// </summary>
    static string WithFaintLabel(string line) =>
        line.IndexOf(':') is > 0 and var colon ? $"<color=#7F91A8>{line[..colon]}</color>  {line[(colon + 1)..].Trim()}" : line;

    static IEnumerable<string> DetailLines(StoragePartGroup group)
    {
        yield return Phrase("detail_counts", "OWNED: {total}\nLOOSE: {loose}\nFITTED: {fitted}",
            new { total = group.Total, loose = group.Loose, fitted = group.Fitted });
        // Copies in a group share their settings, so the first one speaks for all. The group needs
        // at least one copy that is still in the inventory.
        OwnedItemData item = ItemInventory.Get(group.Copies[0].InstanceId)!;
        if (group.Kind == ItemKind.Rim)
        {
            string finish = RimInventory.FinishOf(item).DisplayName, colour = RimInventory.ColorOf(item).DisplayName;
            yield return Phrase("rim_settings", "FINISH: {finish}\nCOLOR: {colour}", new { finish, colour });
        }
        if (group.Kind == ItemKind.Hanger)
        {
            string ring = HangerInventory.ColorOf(item, HangerColorChannel.Ring).DisplayName;
            string strap = HangerInventory.ColorOf(item, HangerColorChannel.Strap).DisplayName;
            yield return Phrase("hanger_settings", "RING: {ring}\nSTRAP: {strap}", new { ring, strap });
        }
        // No check of the kind is needed: an item without these settings adds no line.
        foreach (var (setting, id, english) in TireLines)
        {
            if (item.GetSetting(setting) is { Length: > 0 } value) yield return $"{Word(id, english)}: {value}";
        }
        foreach (StoragePartCopy copy in group.Copies.Where(copy => copy.Attached))
            yield return copy.Unresolved ? Word("unresolved", "ATTACHMENT UNAVAILABLE") : StoragePartProvider.CarName(copy.CarInstanceId);
    }

    void OpenCouponSheet(StorageCouponGroup group)
    {
        // The 4, the "up to four" and the 25% are literal text. They do not follow
        // EconomyFormulas.MaxCoupons, which caps Progress.
        string message = LocalizationService.Format(
            LocKey.UiCouponsDetail,
            "{owned} OWNED · {progress}/4\nEach Coupon takes 25% off a matching Silver purchase. Use up to four. They never expire.",
            new { owned = LocaleFormatting.Integer(group.Owned), progress = group.Progress });
        PopupService.Instance.Show(new PopupRequest(group.Title, message,
        [
            new(OpenInGarage, _ => MenuNavigator.Instance.OpenStorageCouponInGarage(group.Category, GarageCarId),
                style: PopupButtonStyle.Act),
            new(LocalizationService.Get(LocKey.UiPopupClose, "CLOSE")),
        ]));
    }

    void OpenItemSheet(StoragePartGroup tapped)
    {
        // Set before the early return, so a tile whose group has vanished is also redrawn on the
        // next Tick.
        dirty = true;
        // The tapped group dates from the last refresh and its copies may have changed since, so
        // the current one is found by its key.
        StoragePartGroup? group = StoragePartProvider.Read().Find(fresh => fresh.DisplayKey == tapped.DisplayKey);
        if (group == null || PopupService.Instance is not { } popups) return;
        // The fresh record starts without a picture; the tile's own is reused and looked up only
        // if it had none.
        group.Icon = tapped.Icon ?? StoragePartProvider.IconOf(group);
        ItemInventory.MarkStorageSeen(group.Copies.Select(copy => copy.InstanceId));

        List<PopupButtonDefinition> buttons = [new(OpenInGarage, _ => Open(null), style: PopupButtonStyle.Act)];
        bool fitsFromHere = group.Kind is ItemKind.SteeringWheel or ItemKind.Hanger && CarInventory.GetByInstanceId(GarageCarId) != null;
        // StoragePartCopy is a struct, so with no loose copy FirstOrDefault gives a default value
        // whose InstanceId is null, and the button is left out.
        if (fitsFromHere && group.Copies.FirstOrDefault(copy => !copy.Attached).InstanceId is { } looseId)
            buttons.Add(new(Word("fit_current", "FIT TO CURRENT CAR"), _ => Open(looseId), style: PopupButtonStyle.Act));
        buttons.Add(new(LocalizationService.Get(LocKey.UiPopupClose, "CLOSE"), style: PopupButtonStyle.Cancel));
        // One entry of DetailLines can hold several lines, so all are joined and split again
        // before each gets its faint label.
        string details = string.Join('\n', string.Join('\n', DetailLines(group)).Split('\n').Select(WithFaintLabel));
        popups.Show(new PopupRequest(group.Title, details, buttons, contentPrefab: itemSheetPrefab, payload: group));

        // A null copyId names the kind of part only, without choosing a copy.
        void Open(string? copyId) => MenuNavigator.Instance.OpenStoragePartInGarage(group.Kind, GarageCarId, copyId);
    }
}
