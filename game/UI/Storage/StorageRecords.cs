using Vantor.UI.Widgets;

namespace Vantor.UI.Storage;

public enum StorageTab : byte { All, Parts, Coupons, Boosters }

public enum StoragePartFilter : byte { All, Wheels, Body, Cabin, Other }

public enum StorageSort : byte { Relevance, Recent, Name, Value, LooseFirst }

public readonly record struct StorageOpenRequest(StorageTab InitialTab, string? ActiveCarInstanceId, bool FromGarage);

public readonly record struct StorageBoosterState(int Owned, int RemainingSeconds)
{
    public bool Active => RemainingSeconds > 0;
    public bool Actionable => Active || Owned > 0;
    public Sprite? Icon => BoosterArtwork.Icon;
}

public readonly record struct StorageCouponGroup(CouponCategory Category, int Owned)
{
    /// <summary>How many of them one purchase can take.</summary>
    public int Progress => Math.Min(EconomyFormulas.MaxCoupons, Owned);

    public string Title => CouponTicketView.CategoryName(Category);
    public Sprite? Icon => CouponPresentation.Icon(Category);
}

/// <param name="Unresolved">Fitted to a car that the player no longer has.</param>
public readonly record struct StoragePartCopy(string InstanceId, string CarInstanceId, int Slot, bool Attached, bool Unresolved);

/// <summary>All copies of one part that have the same settings.</summary>
public sealed record StoragePartGroup(
    string DisplayKey, ItemKind Kind, string DefinitionId, string Title, string Settings, int Value, long AcquiredUtcTicks, bool Unseen,
    IReadOnlyList<StoragePartCopy> Copies)
{
    /// <summary>Looked up when the group first comes into sight.</summary>
    public Sprite? Icon { get; set; }

    public int Total => Copies.Count;
    public int Fitted => Copies.Count(copy => copy.Attached);
    public int Loose => Total - Fitted;
}
