/*
 * Read takes the inventory as it stands and Group gathers items that agree in kind, definition and
 * settings into one entry, with a copy record for each item. Matches and Sort then work on those
 * entries without going back to the inventory. Pictures are not looked up while grouping: a card
 * asks IconOf for its own when it comes into view. Nothing is kept here, so a later change of the
 * inventory needs another Read.
 */
namespace Vantor.UI.Storage;

/// <summary>Reads the player's parts into groups of like copies, and filters and sorts those.</summary>
public static class StoragePartProvider
{
    /// <summary>
    /// Left out of the key, so copies that differ in nothing but this setting stay in one group.
    /// </summary>
    const string MountedRimSetting = "mounted_rim";

    public static List<StoragePartGroup> Read() => Group(ItemInventory.All);

    /// <summary>
    /// An item of kind 2 with the definition abc and no settings gets the key 2:3:abc. Null items
    /// are dropped, and groups come in the order in which their first item appears.
    /// </summary>
    public static List<StoragePartGroup> Group(IEnumerable<OwnedItemData> source) =>
    [
        .. source.Where(item => item != null)
            .GroupBy(item => $"{(int)item.kind}:{Token(item.definitionId)}{SettingKey(item)}").Select(GroupOf),
    ];

    public static bool Matches(StoragePartGroup group, StoragePartFilter filter) =>
        filter == StoragePartFilter.All || filter == FilterOf(group.Kind);

    public static StoragePartFilter FilterOf(ItemKind kind) => kind switch
    {
        ItemKind.Rim => StoragePartFilter.Wheels,
        ItemKind.Spoiler or ItemKind.Exhaust => StoragePartFilter.Body,
        ItemKind.SteeringWheel or ItemKind.Hanger or ItemKind.GaugeFace => StoragePartFilter.Cabin,
        _ => StoragePartFilter.Other,
    };

    /// <summary>
    /// Sorts the given list in place. Ranks are compared field by field from the left, so under
    /// Relevance an unseen group stands before a seen one however new that is, and loose copies
    /// count before the date.
    /// </summary>
    public static void Sort(List<StoragePartGroup> groups, StorageSort sort)
    {
        // Swapping a and b puts the highest rank first, while titles run upwards. The key settles
        // what is still equal, because List.Sort does not keep the order of equal entries.
        groups.Sort((a, b) =>
            Rank(b).CompareTo(Rank(a)) is not 0 and var byRank ? byRank
            : StringComparer.OrdinalIgnoreCase.Compare(a.Title, b.Title) is not 0 and var byTitle ? byTitle
            : string.CompareOrdinal(a.DisplayKey, b.DisplayKey));

        // The highest comes first.
        (bool Unseen, bool Loose, long Amount) Rank(StoragePartGroup group) => sort switch
        {
            StorageSort.Relevance => (group.Unseen, group.Loose > 0, group.AcquiredUtcTicks),
            StorageSort.Recent => (false, false, group.AcquiredUtcTicks),
            StorageSort.Value => (false, false, group.Value),
            StorageSort.LooseFirst => (false, group.Loose > 0, 0),
            _ => default,
        };
    }

    /// <summary>
    /// A rim's picture is taken from the group's first copy, the others from the definition or a
    /// shared icon. A group has at least one copy, as it is made from an item. Null means that
    /// there is no picture to show.
    /// </summary>
    public static Sprite? IconOf(StoragePartGroup group) => group.Kind switch
    {
        ItemKind.Rim => RimInventory.PictureOf(ItemInventory.Get(group.Copies[0].InstanceId)),
        ItemKind.SteeringWheel => ContentRegistry.GetSteeringWheelById(group.DefinitionId)?.Image,
        ItemKind.Hanger => ContentRegistry.GetHangerById(group.DefinitionId)?.PreviewImage,
        ItemKind.Spoiler => ContentRegistry.GetSpoilerById(group.DefinitionId)?.PreviewImage,
        ItemKind.Exhaust => ContentRegistry.GetExhaustById(group.DefinitionId)?.PreviewImage,
        ItemKind.Sticker => ContentRegistry.GetStickerById(group.DefinitionId)?.Sprite,
        ItemKind.CamberKit or ItemKind.SuspensionKit => TuningKits.Icon,
        ItemKind.GaugeFace => Assets.Load<Sprite>("UI/Garage/gauge"),
        _ => null,
    };

    public static string CarName(string instanceId) => CarInventory.DefinitionOf(CarInventory.GetByInstanceId(instanceId))?.DisplayName
        ?? LocalizationService.Get(LocKey.UiStorageMissingCar, "CAR UNAVAILABLE");

    /// <summary>
    /// An unknown kind or a missing definition leaves the title null, and then the definition's id
    /// is shown, or a question mark if that is blank too.
    /// </summary>
    public static string TitleOf(OwnedItemData item)
    {
        string? title = item.kind switch
        {
            ItemKind.Rim => RimInventory.DefinitionOf(item)?.DisplayName,
            ItemKind.SteeringWheel => SteeringWheelInventory.DefinitionOf(item)?.DisplayName,
            ItemKind.Hanger => HangerInventory.DefinitionOf(item)?.DisplayName,
            ItemKind.Spoiler or ItemKind.Exhaust => BoltOnInventory.DisplayName(item),
            ItemKind.Sticker => StickerTitle(item),
            ItemKind.CamberKit or ItemKind.SuspensionKit => LocalizationService.Get(LocKey.UiStorageStanceKit, "STANCE KIT"),
            ItemKind.GaugeFace => GaugeFaceInventory.DisplayName(item),
            _ => null,
        };
        return title.OrIfBlank(item.definitionId.OrIfBlank("?"));
    }

    /// <summary>
    /// Sorting makes the stored order irrelevant: b=2, a=1 and a=1, b=2 both give 1:a1:11:b1:2.
    /// Settings without a key are skipped, the first of a repeated key counts, and a null value
    /// reads like an empty one.
    /// </summary>
    public static string SettingKey(OwnedItemData item) => string.Concat(
        (item.settings ?? []).Where(setting => !string.IsNullOrEmpty(setting?.key) && setting.key != MountedRimSetting)
            .DistinctBy(setting => setting.key).OrderBy(setting => setting.key, StringComparer.Ordinal)
            .Select(setting => Token(setting.key) + Token(setting.value)));

    /// <summary>The length in front keeps keys apart that would run together.</summary>
    public static string Token(string value) => $"{value?.Length ?? 0}:{value}";

    /// <summary>
    /// The first item can speak for the rest in kind, definition and settings, because the key is
    /// made of these. Price and date are the highest among the copies, not sums, and one unseen
    /// copy marks the whole group as unseen.
    /// </summary>
    static StoragePartGroup GroupOf(IGrouping<string, OwnedItemData> items)
    {
        OwnedItemData first = items.First();
        return new StoragePartGroup(
            items.Key, first.kind, first.definitionId, TitleOf(first), SettingKey(first), items.Max(item => item.paidPrice),
            items.Max(item => item.acquiredUtcTicks), items.Any(item => !item.storageSeen), [.. items.Select(CopyOf)]);
    }

    /// <summary>
    /// Unresolved marks a copy that is fitted to a car the inventory no longer finds. A loose copy
    /// is never unresolved.
    /// </summary>
    static StoragePartCopy CopyOf(OwnedItemData item) => new(
        item.instanceId, item.fittedCarInstanceId, item.fittedSlot, item.IsFitted,
        Unresolved: item.IsFitted && CarInventory.GetByInstanceId(item.fittedCarInstanceId) == null);

    static string? StickerTitle(OwnedItemData item)
    {
        // Null lets TitleOf fall back to the id.
        if (ContentRegistry.GetStickerById(item.definitionId) is not { } sticker) return null;
        // The no-break space ties the dot to the word before it, so a wrapped line cannot begin
        // with a dot.
        string title = $"{sticker.DisplayName}\u00A0· {StickerFinishCatalog.GetById(StickerInventory.FinishOf(item)).DisplayName}";
        return sticker.IsLimited ? $"{title}\u00A0· {LocalizationService.Get(LocKey.UiStorageLimited, "LIMITED")}" : title;
    }
}
