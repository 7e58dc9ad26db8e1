using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

/// <summary>The player's ranked licence: tier, rating, the way to the next one, the routes, the car, and the way to a rival.</summary>
public sealed partial class RankedScreenView : ScreenController
{
    const long StatusFreshSeconds = 120;

    [Authored] float routeSeconds = 4f;
    [Authored] RawImage trackArt;
    [Authored] ArcadeText trackName, carName, startLabel;
    [Authored] RawImage carImage;
    [Authored] Rect carCrop = new(0.08f, 0.3043f, 0.84f, 0.3915f);
    [Authored] Node driveChip;
    [Authored] Text driveLabel;
    [Authored] Button startButton;

    readonly List<TrackDefinition> tracks = [];
    RowCarPhoto carPhoto;
    /// <summary>
    /// statusRequestVersion goes up with each refresh, hide and unbind. An answer to request 4 is
    /// ignored once the count stands at 5.
    /// </summary>
    int routeIndex, statusRequestVersion;
    float routeElapsed;
    bool canStartRanked, searching;

    public override void Tick()
    {
        // A single route, or none, has nothing to rotate to.
        if (tracks.Count < 2) return;
        routeElapsed += Time.UnscaledFrame;
        if (routeElapsed < routeSeconds) return;
        (routeElapsed, routeIndex) = (0f, (routeIndex + 1) % tracks.Count);
        ShowRoute(tracks[routeIndex]);
    }

    protected override void OnBind()
    {
        BindButton(startButton, StartRanked);
        OnlineStatus.Changed += OnOnlineStatusChanged;
        RankedContext.Changed += OnRatingChanged;
        LocalizationService.Changed += OnLocaleChanged;
    }

    protected override void OnUnbind()
    {
        // Makes any answer still under way stale before the widgets are let go.
        statusRequestVersion++;
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        RankedContext.Changed -= OnRatingChanged;
        LocalizationService.Changed -= OnLocaleChanged;
    }

    protected override void OnShow()
    {
        // GiveUp ends a search without calling back, and so does a race that begins, so the flag
        // may still be set from the last visit and would keep the button locked.
        searching = false;
        RefreshCar();
        // Fills the route panel until a status brings its own routes. First throws if no track is
        // a closed loop.
        if (tracks.Count == 0) ShowRoute(ContentRegistry.Tracks.First(track => track.IsClosedLoop));
        RefreshStatus();
    }

    protected override void OnHide()
    {
        statusRequestVersion++;
        // From here the flow takes no stake for this player, unless it had already been asked for.
        if (searching) RankedEntryFlow.GiveUp();
        carPhoto?.Release();
    }

    void OnOnlineStatusChanged()
    {
        if (Visible) RefreshStatus();
    }

    /// <summary>What was driven offline is rated only now.</summary>
    void OnRatingChanged()
    {
        if (Visible && !RankedContext.IsActive && SupabaseBootstrap.Instance?.CachedRankedStatus is { } status) Present(status);
    }

    void OnLocaleChanged()
    {
        if (!Visible) return;
        RefreshCar();
        RefreshStatus();
    }

    void RefreshStatus()
    {
        int version = ++statusRequestVersion;
        SupabaseBootstrap backend = SupabaseBootstrap.Instance;
        // The cached status is shown even when offline, so the licence does not vanish with the
        // connection.
        if (backend?.CachedRankedStatus is { } known) Present(known);
        else if (OnlineStatus.State is OnlineState.Online or OnlineState.Connecting) ShowLoading();
        else ShowOffline();

        if (backend == null || OnlineStatus.IsLocked) return;
        if (!OnlineStatus.IsOnline)
        {
            // No fetch now: when the connection state changes, OnOnlineStatusChanged comes back
            // here and asks.
            backend.RequestReconnect("Ranked screen shown");
            return;
        }
        backend.FetchRankedStatus(status =>
        {
            if (version != statusRequestVersion || !Visible) return;
            if (status != null) Present(status);
            else ShowOffline();
        }, StatusFreshSeconds);
    }

    void SetRoutes(string[] ids)
    {
        // Null ids count as none, unknown ids are dropped and repeats are merged. Three ids with
        // one unknown and two alike leave one track, which Tick does not rotate. With none left,
        // the route shown before stays.
        tracks.Clear();
        tracks.AddRange((ids ?? []).Select(ContentRegistry.GetTrackById).OfType<TrackDefinition>().Distinct());
        (routeIndex, routeElapsed) = (0, 0f);
        if (tracks.Count > 0) ShowRoute(tracks[0]);
    }

    void ShowRoute(TrackDefinition track)
    {
        string name = track.DisplayName.ToUpperInvariant();
        // Keeps the first word only: "NIGHT HARBOR" becomes "NIGHT". A name without a blank, or
        // with one at index 0, is kept whole.
        trackName.Text = name.IndexOf(' ') is > 0 and int blank ? name[..blank] : name;
        trackArt.ShowSprite(track.KeyArtImage);
    }

    void RefreshCar()
    {
        CarDefinition car = SelectionState.SelectedCar;
        carName.Text = car?.DisplayName.ToUpperInvariant() ?? Get("ui.ranked.car.none", "NO CAR EQUIPPED");
        carPhoto ??= new RowCarPhoto(carImage, carCrop);
        if (car == null) carPhoto.Clear();
        else carPhoto.ShowPhoto(Car.Preview.CarPreviewRequest.ForLocalSetup(car));
        driveChip.Active = car != null;
        // Without a car this is an empty text, and the chip around it is hidden.
        driveLabel.Value = $"{car?.Drivetrain}".ToUpperInvariant();
    }

    void SetStart(string label, bool interactable)
    {
        // Whatever comes meanwhile, the search goes on.
        if (!searching) (startLabel.Text, startButton.Interactable) = (label, interactable);
    }

    void StartRanked()
    {
        if (!OnlineAccess.TryEnter("Ranked", requiresConnection: true, OnlineFeature.Ranked)) return;
        if (!canStartRanked)
        {
            RefreshStatus();
            return;
        }
        // Must come before searching is set, because SetStart does nothing from then on.
        SetStart(Get("ui.ranked.action.finding", "FINDING RACE..."), false);
        // Set before Start, which may call back at once when no search can begin. Set afterwards,
        // it would overwrite the callback's false and leave the button locked.
        searching = true;
        RankedEntryFlow.Start(() =>
        {
            searching = false;
            if (Visible) RefreshStatus();
        });
    }
}
