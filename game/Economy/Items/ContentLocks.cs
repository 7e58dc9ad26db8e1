/*
 * Decides whether garage content is open by setting a required level against the driver's, and
 * records lifted locks in the save. RequiredLevel passes a definition's id and authored level to
 * Unless, which answers Unlocked if the lift is on record, and IsUnlocked compares the result with
 * PlayerLevel. A lift is a string of kind, colon and id in liftedLockIds. Lift adds one and saves,
 * while LiftInto and LiftItem change the story they are given and leave the saving to the caller.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Keeps garage content behind driver levels. Owning a thing, or paying Gold for it, lifts its lock for good.</summary>
public static partial class ContentLocks
{
    /// <summary>
    /// These keys are the front half of each saved lift, so changing one cuts off the lifts already
    /// stored under it.
    /// </summary>
    public const string StickerKey = "sticker";
    public const string ExhaustKey = "exhaust";
    public const string HangerKey = "hanger";
    public const string SpoilerKey = "spoiler";
    public const string SteeringKey = "steering";
    public const string PaintFinishKey = "paintfinish";
    public const string PaintColorKey = "paintcolor";
    public const string StickerFinishKey = "stickerfinish";
    public const string GaugeThemeKey = "gauge";
    public const string UnderglowKey = "underglow";
    public const string LightWeaveKey = "lightweave";
    public const string FabricationPartKey = "fabrication";
    public const string MufflerKey = "muffler";
    public const string ExhaustFinishKey = "exhaustfinish";

    public const int Unlocked = 1;

    /// <summary>While set, everything shows the level that it was authored with.</summary>
    public static bool AuthoredOnly { get; set; }

    public static int PlayerLevel => StoryEconomy.Level;

    /// <summary>
    /// An active AuthoringUnlock opens everything, whatever the level. Otherwise reaching the level
    /// is enough: 8 opens 8.
    /// </summary>
    public static bool IsUnlocked(int requiredLevel) => AuthoringUnlock.Active || PlayerLevel >= requiredLevel;

    /// <summary>
    /// AsSpan picks the private overload. Passing the string itself would call this method again
    /// without end.
    /// </summary>
    public static bool IsLifted(string kind, string id) => !string.IsNullOrEmpty(id) && IsLifted(kind, id.AsSpan());

    public static bool Lift(string kind, string id)
    {
        if (!LiftInto(StorySave.Data, kind, id)) return false;
        StorySave.Save();
        return true;
    }

    /// <summary>Leaves the saving to the caller.</summary>
    public static bool LiftInto(StorySaveData story, string kind, string? id)
    {
        string entry = $"{kind}:{id}";
        // A save without a list gets one here. The test for the entry keeps doubles out when a
        // second copy of an item is granted.
        if (story == null || string.IsNullOrEmpty(id) || (story.liftedLockIds ??= []).Contains(entry)) return false;
        story.liftedLockIds.Add(entry);
        return true;
    }

    public static void LiftItem(StorySaveData story, ItemKind kind, string? definitionId)
    {
        // Kinds not named here have no lock to lift. Each key has to be the one that the kind's
        // level lookup uses, or an owned item would stay locked.
        string? key = kind switch
        {
            ItemKind.SteeringWheel => SteeringKey,
            ItemKind.Hanger => HangerKey,
            ItemKind.Spoiler => SpoilerKey,
            ItemKind.Exhaust => ExhaustKey,
            ItemKind.Sticker => StickerKey,
            ItemKind.GaugeFace => GaugeThemeKey,
            _ => null,
        };
        if (key != null) LiftInto(story, key, definitionId);
    }

    /// <summary>The Gold that lifts the lock of something with this Silver price.</summary>
    public static int SkipGold(int silverPrice) => EconomyFormulas.GoldFor(Math.Max(1, silverPrice));

    public static string Label(int requiredLevel) =>
        LocalizationService.Format(LocKey.UiPopupLevelLabel, "LVL {level}", new { level = requiredLevel });

    public static int Normalize(int requiredLevel) => Math.Max(Unlocked, requiredLevel);

    public static int RequiredLevel(StickerDefinition? sticker) => Unless(StickerKey, sticker?.Id, sticker?.RequiredLevel ?? Unlocked);

    public static int RequiredLevel(HangerDefinition hanger) => Unless(HangerKey, hanger?.Id, hanger?.RequiredLevel ?? Unlocked);

    public static int RequiredLevel(SpoilerDefinition spoiler) => Unless(SpoilerKey, spoiler?.Id, spoiler?.RequiredLevel ?? Unlocked);

    /// <summary>
    /// The default exhaust, like null, is open whatever RequiredLevel it carries.
    /// </summary>
    public static int RequiredLevel(ExhaustDefinition exhaust) =>
        exhaust is { IsDefault: false } ? Unless(ExhaustKey, exhaust.Id, exhaust.RequiredLevel) : Unlocked;

    public static int RequiredLevel(SteeringWheelDefinition wheel) =>
        wheel is { IsDefault: false } ? Unless(SteeringKey, wheel.Id, wheel.RequiredLevel) : Unlocked;

    public static bool IsUnlocked(StickerDefinition sticker) => IsUnlocked(RequiredLevel(sticker));

    public static bool IsUnlocked(HangerDefinition hanger) => IsUnlocked(RequiredLevel(hanger));

    public static bool IsUnlocked(SpoilerDefinition spoiler) => IsUnlocked(RequiredLevel(spoiler));

    public static bool IsUnlocked(ExhaustDefinition exhaust) => IsUnlocked(RequiredLevel(exhaust));

    public static bool IsUnlocked(SteeringWheelDefinition wheel) => IsUnlocked(RequiredLevel(wheel));

    /// <summary>The authored level, unless the lock has been lifted.</summary>
    static int Unless(string kind, ReadOnlySpan<char> id, int authoredLevel) => IsLifted(kind, id) ? Unlocked : Normalize(authoredLevel);

    // Compared in pieces, because grids ask this for every cell in every frame.
    static bool IsLifted(string kind, ReadOnlySpan<char> id)
    {
        // AuthoredOnly hides lifts from this check, but LiftInto still records new ones.
        if (AuthoredOnly || id.IsEmpty || kind == null || StorySave.Data.liftedLockIds is not { } lifted) return false;
        foreach (ReadOnlySpan<char> entry in lifted)
        {
            // The length test comes first to keep the index inside the entry. With it, prefix,
            // colon and suffix amount to full equality: gauge and IceBlue need 5 + 1 + 7 = 13
            // characters, as in gauge:IceBlue.
            if (entry.Length == kind.Length + 1 + id.Length && entry[kind.Length] == ':' && entry.StartsWith(kind) && entry.EndsWith(id))
                return true;
        }
        return false;
    }
}
