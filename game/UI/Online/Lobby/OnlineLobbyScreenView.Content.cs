/*
 * Redraws the lobby page from the observed race object, the session service and the local player's
 * own selection. RefreshLobby is the way in: it reads the other driver once and hands that value
 * to the arrival sound, the driver cards and the status line, so they agree within one pass. Car
 * pictures are the costly part, so ShowDrivers rebinds them only when the pair of cars changes.
 * Their handles are kept in previewHandles until ReleasePictures gives them back.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Multiplayer;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

// What the lobby shows. It is written anew whenever the race object has news.
public sealed partial class OnlineLobbyScreenView
{
    [Authored] Text heading, descriptionText, opponentStatus, codeText;
    [Authored] ArcadeText trackName;
    [Authored] Graphic openArt, trackKeyArt;
    [Authored] Text trackButtonLabel, modeButtonLabel, startButtonLabel;
    [Authored] Image playerCarImage, opponentCarImage;
    [Authored] Text playerCarName, playerName, opponentCarName, opponentName;
    [Authored] Node opponentFilled, waitingSlot;

    /// <summary>
    /// BindImage is handed this list, and ReleaseAll is later called on it. shownCars is the key of
    /// the pair now pictured, with null meaning that nothing is bound.
    /// </summary>
    readonly List<CarPreviewHandle> previewHandles = [];
    string? shownCars;

    void RefreshLobby()
    {
        // A lobby that has closed stays in sight as it was until the page has gone.
        if (!Visible || observedLobby is { IsSpawned: false }) return;
        // A start that was called off before the race could open ends here.
        starting &= !InLobby;
        MultiplayerPlayerState? remote = Remote;
        bool host = IsHost;
        PlayArrival(remote != null);

        TrackDefinition? track = ContentRegistry.GetTrackById(observedLobby?.TrackId);
        heading.Value = Text(LocKey.UiLobbyTitle, "LOBBY");
        trackName.Text = track?.DisplayName.ToUpperInvariant() ?? Text(LocKey.UiLobbySelectingTrack, "SELECTING TRACK");
        trackKeyArt.ShowSprite(track?.KeyArtImage);
        // Stands in for the key art only while no track is known, so the two pictures do not
        // overlap.
        openArt.ShowSprite(track == null ? PreviewArtworkCatalog.Get(PreviewArtworkId.LocalVersus) : null);

        trackButtonLabel.Value = Text(LocKey.UiLobbyChange, "CHANGE");
        modeButtonLabel.Value = CurrentMode;
        trackButton.Node.Active = host;
        // With a single unlocked track the cycle could only come back to where it was, so the
        // button needs at least two.
        trackButton.Interactable = CanEdit && ContentRegistry.Tracks.Count(TrackUnlocks.IsUnlocked) > 1;
        modeButton.Interactable = CanEdit;
        codeText.Value = (Service?.JoinCode).OrIfEmpty("----");

        ShowDrivers(remote);
        inviteButton.Node.Active = shareButton.Node.Active = AwaitsOpponent;
        // The seat has been filled or the lobby is gone, so an open list of friends to invite no
        // longer has a purpose.
        if (!AwaitsOpponent) inviteMenu?.Close();
        opponentStatus.Value = StatusLine(remote);
        descriptionText.Value = IsReconnecting ? "" : !host ? Text(LocKey.UiLobbyHostPicks, "THE HOST PICKS")
            : remote != null ? Text(LocKey.UiLobbyReady, "READY") : Text(LocKey.UiLobbySendCode, "SEND THE CODE");

        startButton.Node.Active = host;
        startButton.Interactable = CanEdit && remote != null && track != null;
        startButtonLabel.Value = starting ? Text(LocKey.UiLobbyStartBusy, "STARTING") : Text(LocKey.UiLobbyStart, "START");
    }

    /// <summary>
    /// Acts only on a change between present and absent. Outside the lobby phase changes are
    /// ignored, so a driver missing during a reconnect makes no sound. hadOpponent is updated even
    /// when leaving or starting mutes the cue, or the sound would come late on a later refresh.
    /// </summary>
    void PlayArrival(bool present)
    {
        if (!InLobby || present == hadOpponent) return;
        hadOpponent = present;
        if (!leaving && !starting) UIAudio.Play(present ? UICue.MatchFound : UICue.MatchCancel);
    }

    /// <summary>
    /// The first match wins, so the order matters. The racing phases must come before the InLobby
    /// test, or a guest who arrives during a race would be told that he is still connecting.
    /// </summary>
    string StatusLine(MultiplayerPlayerState? remote)
    {
        if (leaving) return Text(LocKey.UiLobbyLeaving, "LEAVING LOBBY...");
        if (IsReconnecting) return Text("ui.lobby.reconnecting", "RECONNECTING...");
        if (starting || Phase is MultiplayerPhase.LoadingRace) return Text(LocKey.UiLobbyStarting, "STARTING RACE...");
        if (Phase is MultiplayerPhase.Racing or MultiplayerPhase.Results) return Text("ui.lobby.host_racing", "HOST IS STILL RACING");
        if (!InLobby)
            return IsHost ? Text(LocKey.UiLobbyCreating, "CREATING LOBBY...") : Text(LocKey.UiLobbyConnecting, "CONNECTING TO HOST...");
        if (remote is not { } driver) return Text(LocKey.UiLobbyWaiting, "WAITING FOR OPPONENT");
        string car = ContentRegistry.GetCarById(driver.CarId)?.DisplayName.ToUpperInvariant() ?? Text(LocKey.UiLobbyCarFallback, "CAR");
        return LocalizationService.Format(LocKey.UiLobbyOpponentLine, "{name}  /  {car}", new { name = NameOf(driver).ToUpperInvariant(), car });
    }

    /// <summary>
    /// The fallback is the other driver's role: the host reads OPPONENT, the guest reads HOST.
    /// </summary>
    static string NameOf(in MultiplayerPlayerState driver) => driver.DisplayName.OrIfEmpty(
        IsHost ? Text(LocKey.UiLobbyOpponent, "OPPONENT") : Text(LocKey.UiLobbyHost, "HOST"));

    void ShowDrivers(MultiplayerPlayerState? remote)
    {
        CarDefinition? own = SelectionState.SelectedCar, theirs = ContentRegistry.GetCarById(remote?.CarId);
        (playerCarName.Value, playerName.Value) = (own?.DisplayName ?? "", LocalPlayerProfile.DisplayName.ToUpperInvariant());
        (opponentFilled.Active, waitingSlot.Active) = (remote != null, remote == null);
        if (remote is { } driver) (opponentName.Value, opponentCarName.Value) = (NameOf(driver).ToUpperInvariant(), theirs?.DisplayName ?? "");

        MultiplayerCarCustomization? look = null;
        if (remote is { } known) observedLobby.TryGetCustomization(known.ClientId, out look);
        // A customization counts only when it belongs to the car the driver has now; otherwise the
        // stock car is shown. The null test is needed because two missing ids would also compare
        // as equal.
        CarPreviewRequest theirLook = look?.CarId == theirs?.Id && look != null ? look.ToPreview() : CarPreviewRequest.ForStockCar(theirs);
        // The own car enters by id alone and the other by its full cache key, so a changed look on
        // the same opposing car still leads to new pictures.
        string cars = $"{own?.Id}|{theirLook.CacheKey}";
        if (cars == shownCars) return;
        ReleasePictures();
        shownCars = cars;
        CarPreviewCards.BindImage(playerCarImage, CarPreviewRequest.ForLocalSetup(own), previewHandles);
        CarPreviewCards.BindImage(opponentCarImage, theirLook, previewHandles);
    }

    void ReleasePictures()
    {
        CarPreviewCards.ReleaseAll(previewHandles);
        // Without this the next ShowDrivers with the same pair would return early and leave the
        // images without their released pictures.
        shownCars = null;
    }
}
