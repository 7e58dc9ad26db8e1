using Vantor.Data;

namespace Vantor.Story;

/// <summary>The used cars that a new game starts from.</summary>
public static class StoryStarterCars
{
    public static readonly IReadOnlyList<string> StarterCarIds = ["Citizen", "Akira", "Pacifico"];

    /// <summary>The authored line-up, or plain cars when it has none.</summary>
    public static List<StarterCarOffer> GetStarterOffers()
    {
        List<StarterCarOffer> offers = [.. ContentRegistry.StarterCarLineup?.Offers.Where(offer => offer is { IsValid: true }) ?? []];
        if (offers.Count > 0) return offers;
        return [.. StarterCarIds.Select(ContentRegistry.GetCarById).Where(car => car != null).Select(car => new StarterCarOffer(car))];
    }
}
