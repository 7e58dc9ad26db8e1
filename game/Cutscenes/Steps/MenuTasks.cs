/*
 * Steps that start something in the menus and then poll it on each tick until it is over. Both
 * count their own age and give up after a timeout with a warning and Failed set, so that a menu
 * that never settles cannot hold the scene for ever.
 */
using Vantor.CityMap;
using Vantor.UI.Framework;

namespace Vantor.Cutscenes;

/// <summary>Takes the menus to the garage or the map, and waits until they have come to rest there.</summary>
sealed class GotoTask(CutsceneLocation location) : StepTask
{
    const float GotoTimeout = 8f;

    float age;

    public override bool FinishesOnSkip => true;

    static MenuNavigator? Navigator => MenuNavigator.Instance.OrNull();
    Type Destination => location == CutsceneLocation.Map ? MenuNavigator.VuviriCityMap : MenuNavigator.Garage;

    protected override void Begin(CutsceneHost host)
    {
        if (location == CutsceneLocation.Map) Navigator?.ReturnToPrologueMap();
        else Navigator?.ReturnToIntroGarage(immediate: false);
    }

    protected override bool Tick(CutsceneHost host, float dt)
    {
        // The assignment is also the return value: the step ends and is marked as failed.
        if (Navigator is not { } navigator) return Failed = true;
        age += dt;
        // The right screen is not enough; the navigator must also be idle with no transition
        // running.
        if (navigator.CurrentScreen == Destination && navigator is { Phase: NavPhase.Idle, TransitionRunning: false }) return true;
        if (age < GotoTimeout) return false;
        Log.Warning($"[Cutscene] Goto {location} never settled in '{host.Definition.Id}'.");
        return Failed = true;
    }
}

/// <summary>Lets the map show what has opened, and waits for it.</summary>
sealed class MapRevealTask(bool fast) : StepTask
{
    const float RevealTimeout = 20f, StartGrace = 0.2f;

    float age;

    public override bool FinishesOnSkip => true;

    public override void SkipAhead()
    {
        // A reveal under way is finished here. One that has not begun only has the flag set, and
        // Begin finishes it after releasing it.
        base.SkipAhead();
        fast = true;
        if (Begun) VuviriCityMapPresenter.FinishRevealNow();
    }

    protected override void Begin(CutsceneHost host)
    {
        host.ReleaseMapReveal();
        if (fast) VuviriCityMapPresenter.FinishRevealNow();
    }

    protected override bool Tick(CutsceneHost host, float dt)
    {
        age += dt;
        // During the first 0.2 s, a reveal that is not playing may just not have started, so it is
        // not yet taken as finished.
        if (age > StartGrace && !VuviriCityMapPresenter.RevealPlaying) return true;
        if (age < RevealTimeout) return false;
        Log.Warning($"[Cutscene] Map reveal never finished in '{host.Definition.Id}'.");
        return Failed = true;
    }
}
