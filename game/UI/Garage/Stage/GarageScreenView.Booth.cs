using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The car changes between the bay and the paint booth under a white wipe.
public sealed partial class GarageScreenView
{
    const float BoothWipeScale = 0.65f;

    bool stageTransitionActive;

    bool IsStaying => Visible && !Leaving;

    protected override void OnLateFrame()
    {
        if (IsStaying && !stageTransitionActive) Stage.AreaCamera.OrNull()?.HiddenPart = StageCover.Largest;
    }

    /// <summary>Whether a view stands on the other stage, so that a wipe has to hide the way there.</summary>
    bool CrossesTo(GarageView view) => Stage.InBooth != IsBoothView(view) && MenuAreaManager.Instance != null && Manager != null;

    void CrossTo(GarageView view, IEnumerator wipe)
    {
        if (IsBoothView(view)) Stage.CaptureBoothAngles(view);
        stageTransitionActive = true;
        Manager.StartRoutine(wipe);
    }

    /// <summary>Also on to the underglow, which is worked on in the bay though its button hangs in the booth.</summary>
    IEnumerator TransitionIntoPaintBooth(GarageView destination) =>
        ChangeStage(() => EnterPaintBoothUnderCover(destination), DitheredTransitionDirection.Forward);

    IEnumerator TransitionOutOfPaintBooth() => ChangeStage(ShowNavigatorsView, DitheredTransitionDirection.Reverse);

    void EnterPaintBoothUnderCover(GarageView destination) => PushImmediate(destination);

    IEnumerator ChangeStage(Action underCover, DitheredTransitionDirection direction)
    {
        try
        {
            yield return WhiteWipe(underCover, direction, BoothWipeScale);
        }
        finally
        {
            stageTransitionActive = false;
        }
    }

    /// <summary>Nothing reacts while it runs. The work under its cover is dropped if the screen has begun to leave.</summary>
    IEnumerator WhiteWipe(Action underCover, DitheredTransitionDirection direction, float durationScale, float holdSeconds = 0f)
    {
        OpacityGroup group = RootGroup;
        var before = (group.Interactable, group.BlocksRaycasts);
        (group.Interactable, group.BlocksRaycasts) = (false, true);
        MenuNavigator navigator = Navigator;
        navigator?.PushNavigationLock();
        try
        {
            yield return Manager.RunDitheredTransition(Work, direction, DitheredTransitionTone.White, durationScale, holdSeconds);
        }
        finally
        {
            navigator?.PopNavigationLock();
            if (group.IsAlive()) (group.Interactable, group.BlocksRaycasts) = before;
        }

        void Work()
        {
            if (IsStaying) underCover();
        }
    }
}
