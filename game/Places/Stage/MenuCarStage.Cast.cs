using Vantor.Car.Preview;
using Vantor.Data;
using Vantor.Multiplayer;
using Vantor.Save;
using Vantor.Story;

namespace Vantor.Places;

// Whose car belongs in which slot, and in what look.
public sealed partial class MenuCarStage
{
    /// <summary>Without a car the slot stays empty; without a livery, an offer or an online look the car wears the player's.</summary>
    readonly record struct DisplaySpec(
        CarDefinition Car, BotDriverDefinition Livery = null, StarterCarOffer Offer = null, CarPreviewRequest? Online = null)
    {
        public string PoolKey => $"{Car.Id}|{Livery?.Id ?? (Online != null ? "online" : Offer != null ? "splash" : "player")}";
    }

    DisplaySpec featured;
    (CarDefinition Local, CarPreviewRequest Remote)? lobby;
    MultiplayerCarCustomization lobbyLook;

    public CarDefinition DisplayCar => Lone.Car;
    public BotDriverDefinition DisplayLivery => Lone.Livery;
    public StarterCarOffer DisplayOffer => featured.Car == null && SplashDisplayCar.IsActive ? SplashDisplayCar.Offer : null;

    public CarDefinition PlayerDisplayCar =>
        (splashOwnedCar == null ? null : ContentRegistry.GetCarById(splashOwnedCar.carId)) ?? SelectionState.SelectedCar;

    DisplaySpec Lone => featured.Car != null ? featured : displayOpponent ? ResolveOpponent(0) : Own;
    DisplaySpec Own => DisplayOffer is { Car: not null } offer ? new(offer.Car, Offer: offer) : new(PlayerDisplayCar);
    DisplaySpec Player => featured.Car != null ? featured : VersusContext.IsActive ? new(VersusContext.Player1Car) : Own;

    /// <summary>Shows a story's car in place of the player's; a null car brings that back.</summary>
    public void SetCarOverride(CarDefinition car, BotDriverDefinition livery)
    {
        if (featured.Car == car && featured.Livery == livery) return;
        featured = new DisplaySpec(car, livery);
        RebuildIfRunning();
    }

    /// <param name="remote">The other player's car with its look; the same object stands for the same look.</param>
    public void SetOnlineLobbyCars(CarDefinition localCar, MultiplayerCarCustomization remote)
    {
        if (lobby != null && lobby.Value.Local == localCar && lobbyLook == remote) return;
        lobbyLook = remote;
        SetOnlineLobbyCars(localCar, remote?.ToPreview() ?? default);
    }

    public void SetOnlineLobbyCars(CarDefinition localCar, CarPreviewRequest remote)
    {
        lobby = (localCar, remote);
        RebuildIfRunning();
    }

    public void ClearOnlineLobbyCars()
    {
        if (lobby == null) return;
        (lobby, lobbyLook) = (null, null);
        RebuildIfRunning();
    }

    static DisplaySpec ResolveOpponent(int index)
    {
        if (VersusContext.IsActive) return index == 0 ? new(VersusContext.Player2Car) : default;
        return StoryRaceContext.Active?.Opponents?.ElementAtOrDefault(index) is { } rival
            ? new(rival.Car ?? rival.Driver?.PreferredCar, rival.Driver)
            : default;
    }

    DisplaySpec ResolveDisplay(CarSlot slot)
    {
        if (lobby is var (local, remote))
        {
            return slot.Role switch
            {
                SlotRole.PlayerWithOpponent => new(local),
                SlotRole.Opponent => new(remote.Car, Online: remote),
                _ => default,
            };
        }
        bool chase = chasePlayerPlaceholder != null && StoryRaceContext.Active is { IsChase: true };
        bool hasOpponent = ResolveOpponent(0).Car is { HasTemplate: true };
        return slot.Role switch
        {
            SlotRole.Legacy => Lone,
            SlotRole.PlayerWithOpponent when !chase && hasOpponent => Player,
            SlotRole.PlayerOnly when !chase && !hasOpponent => Player,
            SlotRole.ChasePlayer when chase => Player,
            SlotRole.Opponent when !chase => ResolveOpponent(0),
            SlotRole.ChaseRival when chase => ResolveOpponent(slot.OpponentIndex),
            _ => default,
        };
    }

    CarPreviewRequest LookOf(DisplaySpec spec)
    {
        if (spec.Online is { } online) return online;
        if (spec.Livery != null) return CarPreviewRequest.ForLivery(spec.Livery, spec.Car);
        if (spec.Offer != null) return CarPreviewRequest.ForStarterOffer(spec.Offer, UsedStageLook.None);
        return splashOwnedCar?.carId == spec.Car.Id
            ? CarPreviewRequest.ForOwnedCar(splashOwnedCar)
            : CarPreviewRequest.ForLocalSetup(spec.Car);
    }
}
