using Vantor.App;
using Vantor.UI.Framework;

namespace Vantor.Cutscenes;

// A set is built and struck while the menus' wipe covers the screen.
public sealed partial class CutsceneHost
{
    readonly List<StepTask> coasting = [];
    MenuUIManager? wipeMenus;
    bool entryCancelled, entering;

    public bool Wiping { get; private set; }

    bool LeavesByWipe => wipeMenus.IsAlive() && IsRunning;

    internal void BeginUnderWipe(CutsceneDefinition definition, Action<CutsceneOutcome> completion, MenuUIManager menus,
        Action? beforeStaging)
    {
        Definition = definition;
        onComplete = completion;
        entryCancelled = false;
        Wiping = true;
        AcquireControl();
        CutsceneRunner.RaiseStarted(definition);
        StartRoutine(EnterUnderWipe(menus, beforeStaging));
    }

    IEnumerator EnterUnderWipe(MenuUIManager menus, Action? beforeStaging)
    {
        bool began = false;
        entering = true;
        yield return GuardedRoutine.Run(menus.RunDitheredTransition(() =>
        {
            if (entryCancelled) return;
            beforeStaging?.Invoke();
            if (ArrivalCutsceneWorld.Create(Definition.StagingResourcePath) is not { } set) return;
            (began, Wiping) = (true, false);
            Begin(Definition, set, onComplete, null, menus, raiseStarted: false);
        }));
        entering = false;
        if (!began) Conclude(entryCancelled ? CutsceneOutcome.Skipped : CutsceneOutcome.Failed);
    }

    IEnumerator LeaveUnderWipe(bool skipped)
    {
        while (entering) yield return null;
        yield return GuardedRoutine.Run(wipeMenus!.RunDitheredTransition(StrikeWorld));
        FinishEnd(skipped);
    }

    void TickUnderWipe()
    {
        float dt = CutsceneRunner.DeltaTime;
        for (int i = coasting.Count - 1; i >= 0; i--)
            if (Finishes(coasting[i], dt)) coasting.RemoveAt(i);
        if (coasting.Count > 0)
        {
            World?.Tick();
            Camera?.TickMenuCamera();
        }
        TickEffects(dt);
    }
}
