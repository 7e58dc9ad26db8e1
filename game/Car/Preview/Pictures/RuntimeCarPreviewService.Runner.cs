using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Car.Preview;

// Starts the next picture whenever none is being drawn, and never while somebody drives.
public static partial class RuntimeCarPreviewService
{
    const int SurfaceCheckFrames = 60, MostTurnsPassedOn = 4;
    const float IdleCarSeconds = 15f;

    static Runner _runner;
    static PreviewRig _rig;
    static bool _bakeInFlight;

    /// <summary>The cars that wait in the studio.</summary>
    public static int StagedCarCount => _rig?.Cars.Count ?? 0;

    static PreviewRig Rig => _rig ??= new PreviewRig(_runner.Node, Settings);

    // A race goes on under the card with which it starts over, and under the results of a job or a drift match.
    static bool IsDriving => GameManager.Instance is { CurrentState: GameState.Racing }
        && MenuNavigator.IsGameplayScreen(MenuNavigator.Instance?.CurrentScreen) && !IsUnseen;

    sealed class Runner : Component
    {
        int nextSurfaceCheckFrame, turnsPassedOn;
        Int2 screenSize = Screen.Size;

        protected override void OnFrame()
        {
            WatchSurfaces();
            if (!_bakeInFlight) StartNext();
        }

        // The next car can be made in the frame in which a picture is finished.
        protected override void OnLateFrame()
        {
            if (!_bakeInFlight && BakeQueue.Count > 0) StartNext();
        }

        void StartNext()
        {
            bool driving = IsDriving;
            if (StagedCarCount > 0 && (driving || Time.UnscaledNow - _rig.Cars.LastUse > IdleCarSeconds)) _rig.Cars.TrimStagedCars(0);
            if (driving || PassOn() || PickStartableEntry() is not { } entry) return;
            BakeQueue.Remove(entry);
            entry.Started = _bakeInFlight = true;
            StartRoutine(entry.Group is { } group ? BakeGroupOverFrames(entry, group) : Bake(entry));
            if (BakeQueue.Count > 0) StartReading(BakeQueue[0]);
        }

        // A frame that opens a screen, or has just finished a picture, has done enough, and so may the next. A frame has two turns.
        bool PassOn()
        {
            bool isLate = BakeQueue.Count > 0 && (Time.Real - Time.FrameBegan) * 1000 > PartMilliseconds;
            turnsPassedOn = isLate && turnsPassedOn < MostTurnsPassedOn ? turnsPassedOn + 1 : 0;
            return turnsPassedOn > 0;
        }

        protected override void OnPause(bool paused)
        {
            if (!paused) InvalidateAllSurfaces();
        }

        protected override void OnFocus(bool focused)
        {
            if (focused) InvalidateAllSurfaces();
        }

        protected override void OnDestroy()
        {
            Shutdown();
            (_runner, _rig) = (null!, null!);
            _lastRenderFrame = _lastInvalidateFrame = -1;
        }

        void WatchSurfaces()
        {
            if (Time.FrameCount >= nextSurfaceCheckFrame)
            {
                nextSurfaceCheckFrame = Time.FrameCount + SurfaceCheckFrames;
                RecoverLostSurfaces();
            }
            if (screenSize != Screen.Size) InvalidateAllSurfaces();
            screenSize = Screen.Size;
        }
    }

    static void EnsureRunner()
    {
        if (_runner != null) return;
        _runner = new Node("__RuntimeCarPreviews").Add<Runner>();
        _runner.Node.KeepAcrossScenes();
    }

    /// <summary>The first in the queue, for which unheld pictures make room; failing that, the first that fits as things are.</summary>
    static Entry? PickStartableEntry()
    {
        if (BakeQueue.Count == 0) return null;
        while (!CanAttemptSurface(BakeQueue[0]))
        {
            if (!EvictOldestUnreferenced()) return BakeQueue.Find(CanAttemptSurface);
        }
        return BakeQueue[0];
    }
}
