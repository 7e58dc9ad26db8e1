/*
 * Holds the screen's lifecycle and its choice of wheel. OnBind builds the reels, wires the buttons
 * and records the resting look; OnShow selects the best available wheel and listens to the wallet;
 * Tick moves the reels, their sound and the atmosphere; OnHide ends whatever is still running.
 * SelectType sets selectedType, from which Triple and ActiveReels follow, so it has to be assigned
 * before either is read.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>The prize reels, on which spins are spent. A spin is paid before a reel moves; all that follows only shows it.</summary>
public sealed partial class WheelSpinScreenView : ScreenController
{
    [Authored] WheelSpinReel reel;
    [Authored] WheelSpinReel[] tripleReels = [];
    [Authored] ModePlacement[] tripleLayout = [];
    [Authored] ArcadeText titleLabel;
    [Authored] WheelSpinIcon spinIcon;
    [Authored] Button spinButton, spinTypeButton, adSpinButton, oddsButton, claimButton, backButton;
    [Authored] RadioSongDefinition music;

    /// <summary>
    /// The single reel is wrapped in an array so that ActiveReels serves both layouts alike;
    /// allReels is for work that must reach the inactive ones too.
    /// </summary>
    WheelSpinReel[] singleReel, allReels;
    ModePlacement[] singleLayout;
    WheelSpinType selectedType;
    float nextClockRefresh;
    /// <summary>
    /// Set on each show and cleared by FetchCars, so the cars are ordered once per visit.
    /// </summary>
    bool carsWanted;

    public WheelSpinReel[] ActiveReels => Triple ? tripleReels : singleReel;

    bool Triple => WheelSpinWallet.IsTriple(selectedType);
    bool AnyReelSpinning => Array.Exists(ActiveReels, static each => each.Spinning);

    (Button Button, Action Pressed)[] Controls =>
    [
        (spinButton, OnSpinPressed), (spinTypeButton, OnSpinTypePressed), (adSpinButton, OnAdSpinPressed),
        (oddsButton, OnOddsPressed), (claimButton, OnClaimPressed),
    ];

    public override void Tick()
    {
        FetchCars();
        // Comes before the reels tick, so a tap counts in the same frame.
        if (AnyReelSpinning && Input.WasTapped) HurrySpin();
        foreach (WheelSpinReel each in ActiveReels) each.Tick(Time.UnscaledFrame);
        // Asked again, because the tick above may have landed the last reel.
        if (AnyReelSpinning) WheelSpinAudio.SpinProgressed(ActiveReels[0].SpinSpeed);
        DriveSpinAtmosphere(Time.UnscaledFrame);
        if (Time.UnscaledNow < nextClockRefresh) return;

        // The daily countdown moves without any wallet change, so it needs its own refresh each
        // second.
        nextClockRefresh = Time.UnscaledNow + 1f;
        RefreshCounter();
    }

    protected override void OnBind()
    {
        (singleReel, allReels) = ([reel], [reel, .. tripleReels]);
        // Recorded before any triple placement is applied. Only targets listed in the triple
        // layout are put back for one reel.
        singleLayout = [.. tripleLayout.Select(placement => ModePlacement.Of(placement.target))];
        foreach (WheelSpinReel each in allReels)
        {
            each.Build();
            each.Landed += OnLanded;
        }
        // Only the first reel of each layout sounds its faces, so three reels do not click over
        // each other.
        reel.FaceCrossed += WheelSpinAudio.FaceCrossed;
        tripleReels[0].FaceCrossed += WheelSpinAudio.FaceCrossed;
        foreach ((Button button, Action pressed) in Controls) BindButton(button, pressed);
        CaptureAtmosphereColours();
    }

    protected override void OnShow()
    {
        // The best wheel is selected just below anyway; left pending, the grant would make
        // RefreshCounter select it again.
        WheelSpinWallet.AcknowledgeSpecialGrant();
        carsWanted = true;
        SelectType(WheelSpinWallet.BestAvailable);
        // Follows SelectType, which sets the normal ground that this puts on show.
        ResetSpinAtmosphere();
        WheelSpinAudio.EnsureInitialized();
        RadioController.Instance?.EnterScreenMusic(music);
        WheelSpinWallet.Changed += RefreshCounter;
        RefreshCounter();
        MenuNavigator.RefreshBackState();
    }

    protected override void OnBeginHide() => RadioController.Instance?.ExitScreenMusic();

    protected override void OnHide()
    {
        WheelSpinWallet.Changed -= RefreshCounter;
        CloseTypePicker();
        ResetDailyClaim();
        AbandonSpin();
        // AbandonSpin does not stop a running celebration; this does, so its ShowNextReward does
        // not come after the hide.
        ResetSpinAtmosphere();
        PrizePictures.ReleaseCars();
    }

    // All the pool's cars take a while. The few parts that are in sight already come first.
    void FetchCars()
    {
        // Tried again each frame until the part pictures are done.
        if (!carsWanted || PartPictures.IsBusy) return;
        carsWanted = false;
        PrizePictures.KeepCars([.. WheelSpinPool.Prizes, .. WheelSpinPool.SuperPrizes]);
    }

    void SelectType(WheelSpinType type)
    {
        selectedType = type;
        bool super = WheelSpinWallet.IsSuper(type);
        spinIcon.Show(type);
        titleLabel.Text = type == WheelSpinType.Regular ? "WHEEL SPIN" : WheelSpinWallet.NameOf(type);
        ApplySuperLook(super);

        // Goes through both layouts, as the reels of the one just left must be switched off.
        foreach (WheelSpinReel each in allReels) each.Node.Active = ActiveReels.Contains(each);
        foreach (WheelSpinReel each in ActiveReels)
        {
            (each.SuperPool, each.FrameTint) = (super, super ? superFrameColor : null);
            // Comes after the pool is set, so the new faces are dealt for the selected wheel.
            each.ResetFaces();
        }
        foreach (ModePlacement placement in Triple ? tripleLayout : singleLayout) placement.Apply();
    }

    /// <summary>Where something stands with one reel, or with three.</summary>
    public sealed class ModePlacement
    {
        public UiRect target;
        public Vector2 position, size;

        /// <summary>
        /// Copies where the target stands at the moment of the call.
        /// </summary>
        public static ModePlacement Of(UiRect rect) => new() { target = rect, position = rect.Position, size = rect.Size };

        public void Apply() => (target.Position, target.Size) = (position, size);
    }
}
