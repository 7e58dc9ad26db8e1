/*
 * Carries the content of one teaser, fixed when it is built: its kind and texts, and optionally a
 * deal, a car preview or reward pictures.
 */
using Vantor.Car.Preview;

namespace Vantor.UI.Stores;

public enum StoreTeaserKind { DailyCar, Rims, FreeSilver, Deal }

/// <summary>One page of the main menu's ticker of offers.</summary>
public readonly struct StoreTeaserPage(
    StoreTeaserKind kind, string title, string price, string note, ClubStoreHighlight deal = default, CarPreviewRequest car = default,
    IReadOnlyList<ClubRewardVisual>? visuals = null, string? wasPrice = null, string? badge = null)
{
    public readonly StoreTeaserKind Kind = kind;
    /// <summary>
    /// Null texts become empty here, so readers need no check; Visuals keeps its null. A default
    /// value runs no constructor, so its texts stay null.
    /// </summary>
    public readonly string Title = title ?? "", Price = price ?? "", Note = note ?? "";
    public readonly ClubStoreHighlight Deal = deal;
    public readonly CarPreviewRequest Car = car;
    public readonly IReadOnlyList<ClubRewardVisual>? Visuals = visuals;
    public readonly string WasPrice = wasPrice ?? "", Badge = badge ?? "";
}
