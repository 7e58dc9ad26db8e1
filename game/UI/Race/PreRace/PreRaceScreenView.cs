/*
 * Takes the pre-race screen from binding to the start of the run. Each show arms the ghost,
 * refreshes the content and then prepares the area, with the track's model only where a subclass
 * enables PreviewDragEnabled. Tick keeps the start button up to date and turns that model.
 * OnStartRace leaves by RecordsRaceLaunch for a records run and otherwise with the ticket that
 * LaunchTicket chooses.
 */
using Vantor.Places;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The last screen before a run: where, what, against whom and for how much, and the button that starts it.</summary>
public partial class PreRaceScreenView : ScreenController, IOpensDirectly
{
    [Authored] Button startButton;
    [Authored(Optional = true)] TurntableDragSurface dragSurface;

    readonly Turntable turntable = new(idleSpin: 0f);
    PreRaceArea? area;
    bool backOffered = true;
    /// <summary>
    /// Null means not yet worked out. It differs from both true and false, so the first refresh
    /// after a show writes to the button.
    /// </summary>
    bool? startAvailable;

    /// <summary>Whether the area shows the track's model, for the player to turn.</summary>
    protected virtual bool PreviewDragEnabled => false;

    /// <summary>
    /// The first match wins, so the order matters: the flags of the active config are checked
    /// before the daily, ranked and records contexts. A run that matches nothing counts as a custom
    /// race.
    /// </summary>
    public static RunTicket LaunchTicket()
    {
        RaceConfig? config = StoryRaceContext.Active;
        if (config is { IsMissionRace: true }) return RunTicket.ToStoryBeat();
        if (config is { IsMapEvent: true } or { IsCareerRun: true })
            return RunTicket.ToPrologueMap(RunKind.Career, MapCareerEvents.EndMapRunCleanup);
        if (DailyRaceContext.IsActive) return RunTicket.ToOrigin(RunKind.DailyRace);
        if (RankedContext.IsActive) return RunTicket.ToOrigin(RunKind.Ranked);
        return RunTicket.ToOrigin(RecordsRaceContext.Active ? RunKind.Records : RunKind.Custom);
    }

    public override bool OffersBack(BackButton plaque) => backOffered;

    public override void Tick()
    {
        // Asked on each tick, because the mission flow can move on while the screen is open.
        RefreshStartAvailability();
        if (!PreviewDragEnabled) return;
        turntable.Tick(Time.UnscaledFrame);
        ApplyPreviewPose();
    }

    /// <summary>"--event ID" shows the race of a pin on the map.</summary>
    public virtual void PrepareDirectOpen(Arguments arguments)
    {
        if (MapCareerEvents.Find(arguments.Get("event", "")) is not { } pin || MapCareerEvents.BuildConfig(pin) is not { } config) return;
        // The course lines and the track's model are taken from the selection, not from the
        // config, so both must name the same track. An unknown id has returned above and changed
        // nothing.
        SelectionState.SelectedTrack = config.Track;
        StoryRaceContext.Begin(config);
    }

    protected override void OnBind()
    {
        // Must come before the first RefreshSelection, which replaces the sprite.
        unknownDriverArt = opponentGraphic?.Sprite;
        BindButton(startButton, OnStartRace);
        if (PreviewDragEnabled && dragSurface != null) turntable.Follow(dragSurface);
    }

    protected override void OnShow()
    {
        startAvailable = null;
        if (DailyRaceContext.IsActive) GhostCar.ArmNoGhost(GhostRecorder.CurrentTrackKey());
        else GhostCar.UseLocalBestGhost();
        RefreshSelection();
        RefreshStartAvailability();

        area = MenuAreaManager.Instance?.AreaFor(GetType()) as PreRaceArea;
        if (PreviewDragEnabled) area?.BuildStage(SelectionState.SelectedTrack);
        else area?.ClearStage();
        turntable.Restart(area?.TrackStartYaw ?? 0f);
        ApplyPreviewPose();
    }

    protected override void OnHide()
    {
        turntable.EndDrag();
        area.OrNull()?.ClearStage();
        CarPreviewCards.ReleaseAll(previewHandles);
    }

    protected virtual void OnStartRace()
    {
        // Null is refused as well as false, so a run cannot start before availability has been
        // worked out.
        if (startAvailable != true) return;
        if (RecordsRaceContext.Active) RecordsRaceLaunch.Start();
        else MenuNavigator.Instance.StartRace(LaunchTicket());
    }

    void RefreshStartAvailability()
    {
        // Only a mission race can be unavailable: it has to wait until the story flow expects its
        // race stage. A run without a config can start.
        bool available = StoryRaceContext.Active is not { IsMissionRace: true } || StoryMissionFlow.IsAwaiting(MissionStageType.Race);
        if (available != startAvailable) startAvailable = startButton.Interactable = available;
    }

    void ApplyPreviewPose()
    {
        // Without a model there is nothing to pose, as on screens that clear the stage.
        if (area.OrNull()?.TrackRoot is not { } root) return;
        (root.LocalRotation, root.LocalScale) = (Turn.AboutUp(turntable.Yaw), new Vector3(turntable.Scale));
    }
}
