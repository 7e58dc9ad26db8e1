/*
 * Chooses the car and the look for a slot out of several competing sources. ResolveDisplay turns a
 * slot's role into a DisplaySpec, and LookOf turns a spec that has a car into the request for its
 * look. An online lobby pair outranks everything; otherwise a featured car replaces the player's,
 * then a versus or story context supplies the cars. The setters only store the new state and call
 * RebuildIfRunning.
 */
using Vantor.Car.Preview;
using Vantor.Multiplayer;
using Vantor.Story;

namespace Vantor.Places;

// Whose car belongs in which slot, and in what look.
public sealed partial class MenuCarStage
{
    /// <summary>Without a car the slot stays empty; without a livery, an offer or an online look the car wears the player's.</summary>
    readonly record struct DisplaySpec(
        CarDefinition? Car, BotDriverDefinition? Livery = null, StarterCarOffer? Offer = null, CarPreviewRequest? Online = null)
    {
        /// <summary>
        /// Needs a car, so an empty spec must be sorted out before this is read. A car "a" gives
        /// "a|player" in the player's look and "a|online" in a remote one.
        /// </summary>
        public string PoolKey => $"{Car!.Id}|{Livery?.Id ?? (Online != null ? "online" : Offer != null ? "splash" : "player")}";
    }

    DisplaySpec _featured;
    (CarDefinition Local, CarPreviewRequest Remote)? _onlineLobbyPair;
    MultiplayerCarCustomization? _onlineRemoteCustomization;

    public CarDefinition? DisplayCar => Lone.Car;
    public BotDriverDefinition? DisplayLivery => Lone.Livery;
    /// <summary>
    /// Null while a car is featured, so that a splash offer can't displace it.
    /// </summary>
    public StarterCarOffer? DisplayOffer => _featured.Car == null && SplashDisplayCar.IsActive ? SplashDisplayCar.Offer : null;

    public CarDefinition? PlayerDisplayCar =>
        (_splashOwnedCar == null ? null : ContentRegistry.GetCarById(_splashOwnedCar.carId)) ?? SelectionState.SelectedCar;

    DisplaySpec Lone => _featured.Car != null ? _featured : displayOpponent ? ResolveOpponent(0) : Own;
    DisplaySpec Own => DisplayOffer is { Car: not null } offer ? new(offer.Car, Offer: offer) : new(PlayerDisplayCar);
    DisplaySpec Player => _featured.Car != null ? _featured : VersusContext.IsActive ? new(VersusContext.Player1Car) : Own;

    /// <summary>Shows a story's car in place of the player's, or without one brings that back.</summary>
    public void SetCarOverride(CarDefinition? car, BotDriverDefinition? livery)
    {
        // A repeated call with the same pair costs no rebuild. A livery without a car counts as no
        // override, since the readers test only the car.
        if (_featured.Car == car && _featured.Livery == livery) return;
        _featured = new DisplaySpec(car, livery);
        RebuildIfRunning();
    }

    /// <param name="remote">The other player's car with its look; the same object stands for the same look.</param>
    public void SetOnlineLobbyCars(CarDefinition localCar, MultiplayerCarCustomization remote)
    {
        // Handing in the same object after changing its contents rebuilds nothing; a new look
        // needs a new object.
        if (_onlineLobbyPair != null && _onlineLobbyPair.Value.Local == localCar && _onlineRemoteCustomization == remote) return;
        _onlineRemoteCustomization = remote;
        SetOnlineLobbyCars(localCar, remote?.ToPreview() ?? default);
    }

    public void SetOnlineLobbyCars(CarDefinition localCar, CarPreviewRequest remote)
    {
        _onlineLobbyPair = (localCar, remote);
        RebuildIfRunning();
    }

    public void ClearOnlineLobbyCars()
    {
        if (_onlineLobbyPair == null) return;
        (_onlineLobbyPair, _onlineRemoteCustomization) = (null, null);
        RebuildIfRunning();
    }

    /// <summary>
    /// Versus has a single opponent, so index 1 is empty there. In a story an index past the end of
    /// the list also gives an empty spec.
    /// </summary>
    static DisplaySpec ResolveOpponent(int index)
    {
        if (VersusContext.IsActive) return index == 0 ? new(VersusContext.Player2Car) : default;
        return StoryRaceContext.Active?.Opponents?.ElementAtOrDefault(index) is { } rival
            ? new(rival.Car ?? rival.Driver?.PreferredCar, rival.Driver)
            : default;
    }

    DisplaySpec ResolveDisplay(CarSlot slot)
    {
        if (_onlineLobbyPair is var (local, remote))
        {
            return slot.Role switch
            {
                SlotRole.PlayerWithOpponent => new(local),
                SlotRole.Opponent => new(remote.Car, Online: remote),
                _ => default,
            };
        }
        // A chase story on a stage without a chase player placeholder falls back to the ordinary
        // layout.
        bool chase = chasePlayerPlaceholder != null && StoryRaceContext.Active is { IsChase: true };
        // Keeps the paired and the solo places from both showing the player: a rival whose car has
        // no template counts as none, and the solo places are used.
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

    /// <summary>
    /// The spec must have a car. The splash's owned car keeps its own look only if its id matches;
    /// any other car gets the local setup.
    /// </summary>
    CarPreviewRequest LookOf(DisplaySpec spec)
    {
        if (spec.Online is { } online) return online;
        if (spec.Livery != null) return CarPreviewRequest.ForLivery(spec.Livery, spec.Car);
        if (spec.Offer != null) return CarPreviewRequest.ForStarterOffer(spec.Offer, UsedStageLook.None);
        return _splashOwnedCar?.carId == spec.Car!.Id
            ? CarPreviewRequest.ForOwnedCar(_splashOwnedCar)
            : CarPreviewRequest.ForLocalSetup(spec.Car);
    }
}
