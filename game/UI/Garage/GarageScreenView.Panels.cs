/*
 * Shows the menu panel that belongs to the current view and keeps two of them from overlapping.
 * BindMenuPanels gathers what PanelFor can return; ShowMenuPanel then sends the others away and
 * either opens the target at once or leaves it in pendingPanel. TickPendingPanel opens it later,
 * and TickActivePanel runs whatever is open. The sticker panel stands outside this list, so it is
 * bound, shown, ticked and asked about back by itself.
 */
using Vantor.Car.Effects;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] GarageSideMenuPanel sideMenuPanel;
    [Authored(Optional = true)] GarageFrontMenuPanel frontMenuPanel;
    [Authored(Optional = true)] GarageRearMenuPanel rearMenuPanel;
    [Authored(Optional = true)] GarageWheelsMenuPanel wheelsMenuPanel;
    [Authored(Optional = true)] GaragePaintMenuPanel paintMenuPanel;
    [Authored(Optional = true)] GarageGaugeMenuPanel gaugeMenuPanel;
    [Authored(Optional = true)] GarageInductionPanel inductionPanel;
    [Authored(Optional = true)] GarageExhaustMenuPanel exhaustMenuPanel;
    [Authored(Optional = true)] GarageExhaustOptionsPanel mufflerPanel, exhaustFinishPanel;
    [Authored(Optional = true)] GarageStancePanel stancePanel;
    [Authored(Optional = true)] GarageHangerColorPanel hangerColorPanel;
    [Authored(Optional = true)] GarageHangerPlacementPanel hangerPlacementPanel;
    [Authored(Optional = true)] GaragePanel paintPanel, rimFinishPanel, tiresPanel, underglowPanel, lightWeavePanel;
    [Authored(Optional = true)] GaragePanel customMenuPanel, cabinMenuPanel, platePanel;
    [Authored(Optional = true)] GarageStickerPanel stickerPanel;
    [Authored(Optional = true)] GarageBodyPanel bodyPanel;
    [Authored(Optional = true)] GarageFabricationPanel fabricationPanel;
    [Authored] GarageGaugePage gaugePage;

    /// <summary>
    /// Empty until BindMenuPanels and again after UnbindMenuPanels, so the loops over it then do
    /// nothing.
    /// </summary>
    ScreenSection[] menuPanels = [];
    /// <summary>
    /// At most one panel waits: a newer call to ShowMenuPanel replaces it or clears it.
    /// </summary>
    ScreenSection? pendingPanel;
    /// <summary>
    /// Counted down by each tick's dt. It may run below zero while another panel is still on its
    /// way out.
    /// </summary>
    float pendingPanelDelay;
    /// <summary>
    /// The end of the car that HangerColors and HangerPlacement work on. Neither view says which,
    /// so CameraKeyFor reads it here.
    /// </summary>
    HangerMountPosition hangerColorMount;

    /// <summary>
    /// Both light views share lightWeavePanel, so the end is taken from the current view.
    /// </summary>
    public CarLightLocation LightWeaveEnd => Current == GarageView.RearLights ? CarLightLocation.Rear : CarLightLocation.Front;

    /// <summary>It waits for the camera, or for another to go.</summary>
    public bool PanelComes => pendingPanel != null;

    bool AnyPanelExiting => Array.Exists(menuPanels, static panel => panel.IsExiting);

    /// <summary>
    /// Null means that no menu panel belongs to the view, or that its optional panel is absent.
    /// ShowMenuPanel then just closes the others, as when WheelsMenu gives way to Wheels.
    /// </summary>
    ScreenSection? PanelFor(GarageView view) => view switch
    {
        GarageView.SideMenu => sideMenuPanel,
        GarageView.FrontMenu => frontMenuPanel,
        GarageView.RearMenu => rearMenuPanel,
        GarageView.WheelsMenu => wheelsMenuPanel,
        GarageView.ExhaustMenu => exhaustMenuPanel,
        GarageView.PaintMenu => paintMenuPanel,
        GarageView.CabinMenu => cabinMenuPanel,
        GarageView.CustomMenu => customMenuPanel,
        GarageView.InductionPaths => inductionPanel,
        GarageView.Suspension => stancePanel,
        GarageView.Tires => tiresPanel,
        GarageView.Muffler => mufflerPanel,
        GarageView.ExhaustFinish => exhaustFinishPanel,
        GarageView.HangerColors => hangerColorPanel,
        GarageView.HangerPlacement => hangerPlacementPanel,
        GarageView.Paint => paintPanel,
        GarageView.RimFinish => rimFinishPanel,
        GarageView.Underglow => underglowPanel,
        GarageView.FrontLights or GarageView.RearLights => lightWeavePanel,
        GarageView.Body => bodyPanel,
        GarageView.Fabrication => fabricationPanel,
        GarageView.GaugeCategories => gaugeMenuPanel,
        GarageView.Plate => platePanel,
        _ => null,
    };

    void BindMenuPanels()
    {
        // OfType drops the nulls of views without a panel. Distinct keeps lightWeavePanel, which
        // two views return, from being bound and ticked twice.
        menuPanels = [.. Enum.GetValues<GarageView>().Select(PanelFor).OfType<ScreenSection>().Distinct()];
        foreach (ScreenSection panel in menuPanels) panel.Bind(this);
        stickerPanel?.Bind(this);
        bodyPanel?.SaveRequested += PersistBodyState;
    }

    void UnbindMenuPanels()
    {
        // Must run before the list is emptied, or the panels could no longer be reached to unbind
        // them.
        foreach (ScreenSection panel in menuPanels) panel.Unbind();
        (menuPanels, pendingPanel) = ([], null);
        stickerPanel?.Unbind();
    }

    // A panel comes in only when the camera has arrived and the panel before it has gone. The exhausts' tabs stand on their
    // grid, which doesn't wait for the camera.
    void ShowMenuPanel(ScreenSection? target, bool immediate)
    {
        // The others are told to go first, so that the AnyPanelExiting test further down counts
        // those that are leaving now.
        foreach (ScreenSection panel in menuPanels)
        {
            if (panel != target) panel.SetActive(false, immediate);
        }
        // Forgets an earlier request, or its panel would still come in over the new view.
        pendingPanel = null;
        if (target == null) return;
        // A panel that is already active has no reason to wait, and without a garage camera there
        // is no transition to wait for.
        float wait = immediate || target.Active || target == exhaustMenuPanel ? 0f : Stage.GarageCamera?.TransitionDuration ?? 0f;
        // Even an immediate call is parked while another panel is leaving. It waits with a delay
        // of zero and then enters through TickPendingPanel, which animates it.
        if (wait <= 0f && !AnyPanelExiting) target.SetActive(true, immediate);
        else (pendingPanel, pendingPanelDelay) = (target, wait);
    }

    /// <summary>
    /// Opens the waiting panel on the first tick where the delay is used up and no menu panel is
    /// leaving. A delay of 0.5 with ticks of 0.2 leaves 0.3, 0.1 and then -0.1, so the third tick
    /// opens it.
    /// </summary>
    void TickPendingPanel(float dt)
    {
        if (pendingPanel is not { } panel) return;
        pendingPanelDelay -= dt;
        if (pendingPanelDelay > 0f || AnyPanelExiting) return;
        // Cleared before the panel opens, so PanelComes is already false when the panel and the
        // mission guide react.
        pendingPanel = null;
        panel.SetActive(true, immediate: false);

        // The gift among the rims is lit already.
        if (!AwaitsRims || missionGuideHighlights.Count == 0) RefreshMissionGuide(null);
    }

    void TickActivePanel(float dt)
    {
        foreach (ScreenSection panel in menuPanels)
        {
            if (panel.Active) panel.Tick(dt);
        }
        if (stickerPanel is { Active: true }) stickerPanel.Tick(dt);
    }

    /// <summary>A panel that stores when the finger lets go must do so while its car is still the one worked on.</summary>
    void StoreHeldChanges()
    {
        if (stancePanel is { Active: true }) stancePanel.Store();
        if (fabricationPanel is { Active: true }) fabricationPanel.CommitIfPending();
    }

    /// <summary>
    /// The sticker panel is asked first, then the active menu panels until one takes the request.
    /// TryCancelEdit goes on to its own cases when none does.
    /// </summary>
    bool ActivePanelTakesBack() =>
        (stickerPanel is { Active: true } && stickerPanel.OnBackRequested())
        || Array.Exists(menuPanels, static panel => panel.Active && panel.OnBackRequested());

    /// <summary>
    /// The mount is set first because ReplaceCurrentView refreshes at once and CameraKeyFor reads
    /// it. Replacing leaves the depth as it was, so back leads to the view below and not to the one
    /// replaced.
    /// </summary>
    void ShowHangerPlacement(HangerMountPosition mount)
    {
        ConfigureHangerMount(mount);
        ReplaceCurrentView(GarageView.HangerPlacement);
    }

    void ConfigureHangerMount(HangerMountPosition mount)
    {
        hangerColorMount = mount;
        hangerPlacementPanel?.ConfigureMount(mount);
        hangerColorPanel?.ConfigureMount(mount);
    }
}
