namespace Vantor.Story;

/// <summary>Counts the seconds of active play for side work, and lets hot offers come and go between visits to the map.</summary>
public sealed class SideWorkClock : Component
{
    static SideWorkClock instance;

    float sinceTick;
    bool focused = true;

    public static void Install()
    {
        if (instance.IsAlive()) return;
        var node = new Node(nameof(SideWorkClock));
        node.KeepAcrossScenes();
        instance = node.Add<SideWorkClock>();
    }

    protected override void OnFocus(bool hasFocus) => focused = hasFocus;

    protected override void OnFrame()
    {
        if (!focused || Time.Scale <= 0) return;
        sinceTick += Time.UnscaledFrame;
        if (sinceTick < 1) return;
        sinceTick = 0;
        SideWork.NoteActive();
        if (!SideWork.RaceIsRunning) SideWork.TickHot();
    }

    // The last active second is written only here, not on every tick.
    protected override void OnPause(bool paused)
    {
        if (paused && StorySave.HasProfile) SaveCoordinator.RequestCommit(SaveReason.Story);
    }
}
