/*
 * Finds saved offers of side work by id and shows them as pins on the map. Offer searches
 * Data.offers, Definition goes on to the offer's index, and SlotDefinition builds or reuses the
 * pin kept for that index. Dismiss removes an offer and calls Commit, which saves and then raises
 * Changed.
 */
namespace Vantor.Story;

/// <summary>The board of street races and customers' jobs that stands on the city map beside the story.</summary>
public static partial class SideWork
{
    public const string IdPrefix = "side.";
    public const int MaxOffers = 16;

    /// <summary>
    /// One entry for each place in Data.offers. Offers are compared by reference, so a pin is built
    /// anew when another offer object moves into the place, as happens to those behind a dismissed
    /// one.
    /// </summary>
    static readonly (SideWorkOffer Offer, MapEventDefinition Pin)[] slots = new (SideWorkOffer, MapEventDefinition)[MaxOffers];

    static SideWork() => GameLoop.Resetting += () => (HotHold, driftStretches) = (false, null);

    public static event Action Changed;

    /// <summary>
    /// Made on first use when the save has none, so callers need no null check.
    /// </summary>
    public static SideWorkSaveData Data => StorySave.Data.sideWork ??= new();
    public static int Seed => Data.sideSeed;

    public static bool IsSideId([NotNullWhen(true)] string? id) => id != null && id.StartsWith(IdPrefix, StringComparison.Ordinal);

    public static bool IsSide(MapEventDefinition pin) => IsSideId(pin?.Id);

    public static SideWorkOffer? Offer(string? id) => IsSideId(id) ? Ids.FirstWith(Data.offers, id, offer => offer.id) : null;

    /// <summary>
    /// Sprint is also the answer for a null pin, a foreign id or an offer that is gone.
    /// </summary>
    public static SideWorkKind KindOf(MapEventDefinition? pin) => Offer(pin?.Id)?.Kind ?? SideWorkKind.Sprint;

    public static MapEventDefinition? Definition(string? id) => Offer(id) is { } offer ? SlotDefinition(Data.offers.IndexOf(offer)) : null;

    /// <summary>The pin in one of the map's places for side work; null for an empty one.</summary>
    public static MapEventDefinition? SlotDefinition(int slot)
    {
        // Offers past the first 16 get no pin, even if the list holds more.
        if (slot < 0 || slot >= Math.Min(Data.offers.Count, MaxOffers) || Data.offers[slot] is not { } offer) return null;
        if (slots[slot].Offer != offer) slots[slot] = (offer, PinOf(offer));
        return slots[slot].Pin;
    }

    /// <summary>A hot offer stays, and so does one that is being driven.</summary>
    public static bool Dismiss(string id)
    {
        // An unknown id gives null, which fails the pattern too: false, and nothing is saved.
        if (Offer(id) is not { hot: false, HasOpenAttempt: false } offer) return false;
        Data.offers.Remove(offer);
        Commit();
        return true;
    }

    public static void Commit()
    {
        StorySave.Save();
        Changed.Raise();
    }

    static MapEventDefinition PinOf(SideWorkOffer offer) => new()
    {
        Id = offer.id,
        Title = Title(offer.Kind, offer.hot),
        Kind = MapKind(offer.Kind),
        MapTrackId = offer.trackId,
        TrackId = offer.trackId,
        Location = offer.trackId,
        StageId = offer.stageId,
        RaceStageId = offer.stageId,
        FinishAtEndOf = offer.finishStageId,
        AnchorFraction = offer.anchor,
        Reverse = offer.reverse,
        Difficulty01 = RaceConfigFactory.TierDifficulty(offer.tier),
        Time = (TimeOfDayOverride)offer.time,
        Weather = (WeatherOverride)offer.weather,
        DriftSections = offer is { Kind: SideWorkKind.DriftBattle, driftSection.Length: > 0 } ? [offer.driftSection] : [],
    };
}
