using Vantor.Story.Dialogue;
using Vantor.UI.Framework;

namespace Vantor.Cutscenes;

/// <summary>Carries a scene out. However it ends, the camera, the time and the input are given back.</summary>
public sealed partial class CutsceneHost : Component
{
    Action<CutsceneOutcome>? onComplete;
    Func<bool>? startHold;
    bool failed;

    public CutsceneDefinition Definition { get; private set; }
    public ICutsceneWorld World { get; private set; }
    public CutsceneCamera Camera { get; private set; }
    public bool Running { get; private set; }

    /// <summary>The scene has a map reveal still to come, so the map must not begin it by itself.</summary>
    public bool HoldsMapReveal { get; private set; }

    public static float Ease(CutsceneEase ease, float u) => ease switch
    {
        CutsceneEase.Linear => Maths.Clamp01(u),
        CutsceneEase.In => Easing.InQuad(u),
        CutsceneEase.Out => Easing.OutQuad(u),
        CutsceneEase.OutBack => Easing.OutBack(u),
        _ => Maths.SmoothStep(u),
    };

    public void ReleaseMapReveal() => HoldsMapReveal = false;

    internal void Begin(CutsceneDefinition definition, ICutsceneWorld? world, Action<CutsceneOutcome>? completion,
        Func<bool>? hold, MenuUIManager? menus, bool raiseStarted)
    {
        Definition = definition;
        World = world!;
        onComplete = completion;
        startHold = hold;
        wipeMenus = definition.WipeOut ? menus : null;
        skipping = failed = skipArmed = false;
        skipHeld = 0f;
        LotMouths.Forget();
        BuildGroups();
        DialoguePlayer.DialogueProgressed -= OnDialogueLine;
        DialoguePlayer.DialogueProgressed += OnDialogueLine;
        HoldsMapReveal = definition.steps.Exists(step => step?.kind == CutsceneStepKind.MapReveal);
        Camera = new CutsceneCamera(world!);
        Camera.Attach();
        (Running, groupIndex) = (true, -1);
        AcquireControl();
        SpawnProps();
        ReadEffects();
        if (raiseStarted) CutsceneRunner.RaiseStarted(definition);
        NextGroup();
        Camera?.TickMenuCamera();
    }

    internal void End(bool skipped, bool allowWipe)
    {
        if (!Running)
        {
            entryCancelled |= Wiping;
            return;
        }
        Running = HoldsMapReveal = false;
        ReleaseFreeze();
        if (!allowWipe) wipeMenus = null;
        Wiping = LeavesByWipe;
        SettleOrCoast();
        if (Wiping) StartRoutine(LeaveUnderWipe(skipped));
        else FinishEnd(skipped);
    }

    protected override void OnFrame()
    {
        if (Running) TickScene();
        else if (Wiping) TickUnderWipe();
        ShowSkipProgress();
    }

    protected override void OnDestroy()
    {
        if (Running) End(skipped: true, allowWipe: false);
        else ReleaseEffects();
        DialoguePlayer.DialogueProgressed -= OnDialogueLine;
    }

    void TickScene()
    {
        if (startHold?.Invoke() != true) startHold = null;
        if (startHold == null) TickSkipHold(CutsceneRunner.DeltaTime);
        if (!Running) return;

        float dt = TickFreeze(startHold == null ? CutsceneRunner.DeltaTime : 0f);
        SyncShownLine();
        AdvanceRunning(dt);
        NextGroup();
        if (!Running) return;
        World?.Tick();
        Camera.TickMenuCamera();
        TickEffects(dt);
    }

    void FinishEnd(bool skipped)
    {
        wipeMenus = null;
        DialoguePlayer.DialogueProgressed -= OnDialogueLine;
        TrackDialogue(null);
        try
        {
            StrikeWorld();
        }
        finally
        {
            (World, Camera) = (null!, null!);
            LotMouths.Forget();
            Conclude(failed ? CutsceneOutcome.Failed : skipped ? CutsceneOutcome.Skipped : CutsceneOutcome.Completed);
        }
    }

    void StrikeWorld()
    {
        coasting.Clear();
        ClearSceneEffects();
        Camera?.Detach();
        World?.End();
    }

    // Listeners and the completion may start the next scene at once, so nothing of this one is touched after them.
    void Conclude(CutsceneOutcome outcome)
    {
        Wiping = false;
        ReleaseEffects();
        ReleaseControl();
        var completion = onComplete;
        onComplete = null;
        CutsceneRunner.RaiseFinished(Definition);
        completion?.Invoke(outcome);
    }
}
