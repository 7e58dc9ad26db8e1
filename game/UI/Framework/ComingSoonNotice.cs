using Vantor.App;
using Vantor.UI.Popups;
using Vantor.UI.Stores;

namespace Vantor.UI.Framework;

/// <summary>Which features are held back, and how their entries look and answer. To release one, make its line say false.</summary>
public static class ComingSoonNotice
{
    public const float HeldPictureAlpha = 0.35f;

    static ComingSoonNotice() => GameLoop.Resetting += () => Held = true;

    /// <summary>Off with "--open-held". It is set before the first scene and never saved; only this class reads it.</summary>
    public static bool Held { get; set; } = true;

    public static bool DailyRace => Held;
    public static bool Ranked => Held;
    public static bool FriendLobbies => Held;
    public static bool CustomMode => Held;
    public static bool GarageExtras => Held;
    public static bool Hangers => Held;
    public static bool Stickers => Held;
    public static bool Underglow => Held;
    public static bool LightWeave => Held;
    public static bool Cabin => Held;
    public static bool Plates => Held;
    public static bool FrontMenu => Held;
    public static bool CustomMenu => Held;
    public static bool Replays => Held;
    public static bool Stats => Held;
    public static bool RunDetails => Held;

    public static string Tag => LocalizationService.Get("ui.coming_soon.tag", "COMING SOON");

    public static bool Holds(CouponCategory category) => category switch
    {
        CouponCategory.Sticker => Stickers,
        CouponCategory.Hanger => Hangers,
        CouponCategory.Underglow => Underglow,
        CouponCategory.SteeringWheel or CouponCategory.GaugeFace => Cabin,
        _ => false,
    };

    public static bool Holds(WheelSpinPrizeKind kind) => kind switch
    {
        WheelSpinPrizeKind.SteeringWheel => Cabin,
        WheelSpinPrizeKind.Hanger => Hangers,
        WheelSpinPrizeKind.Sticker => Stickers,
        _ => false,
    };

    public static bool Holds(FeatureId feature) => feature switch
    {
        FeatureId.GarageStickers => Stickers,
        FeatureId.PlayCustom => CustomMode,
        FeatureId.PlayDailyRace => DailyRace,
        _ => false,
    };

    public static bool HoldsStore(StoreIntent intent) => intent switch
    {
        StoreIntent.SteeringWheels => Cabin,
        StoreIntent.Hangers => Hangers,
        StoreIntent.Stickers => Stickers,
        _ => false,
    };

    /// <summary>Dresses one entry; any of its parts may be missing.</summary>
    public static void ShowTag(Node? plate, Text? label, bool held, OpacityGroup? picture = null)
    {
        plate?.Active = held;
        if (held) label?.Value = Tag;
        picture?.Alpha = held ? HeldPictureAlpha : 1f;
    }

    /// <summary>Dresses one cell of a menu whose parts lie in lists. A held cell shows no lock, and takes the tap for the notice.</summary>
    public static void HoldCell(
        Button button, Node[] plates, Text[] labels, OpacityGroup[] pictures, Node[] gateLocks, Text[] gateStates, int index, bool held)
    {
        ShowTag(At(plates, index), At(labels, index), held, At(pictures, index));
        if (!held) return;
        button?.Interactable = true;
        At(gateLocks, index)?.Active = false;
        At(gateStates, index)?.Node.Active = false;
    }

    public static void Show() => PopupService.Instance?.ShowMessage(
        LocalizationService.Get("ui.ranked.coming_soon.title", "Coming Soon"),
        LocalizationService.Get("ui.coming_soon.body", "This feature is coming soon."));

    public static T? At<T>(T[] items, int index) => items != null && (uint)index < items.Length ? items[index] : default;
}
