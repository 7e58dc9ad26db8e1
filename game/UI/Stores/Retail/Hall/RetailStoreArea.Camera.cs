using Vantor.Places;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

public enum CameraTransitionMode { Blackout, Smooth }

// The camera glides from one pose to another, or jumps under a blink of black.
public sealed partial class RetailStoreArea
{
    const float UsualWay = -1f;

    [Authored] CameraTransitionMode cameraTransitionMode;
    [Authored] float blackoutTransitionDuration = 0.2f, transitionDuration = 0.45f, defaultFieldOfView = 60f;

    Routine? cameraMove;
    Func<float, CameraPose>? glide;    // goes on by so many seconds
    Action? atCut;
    bool closes;
    MenuUIManager menuUiManager;

    public void MoveToPoint(CameraPoint point, bool immediate)
    {
        if (point.IsAlive()) StartCameraMove(CameraPose.Of(point), immediate);
    }

    /// <summary>Once the black that has begun to close lies over the picture; at once while the camera does not jump.</summary>
    public void AtCut(Action work)
    {
        if (closes) atCut = work;
        else work();
    }

    /// <summary>With a duration of its own a move is always smooth.</summary>
    void StartCameraMove(CameraPose to, bool immediate, float duration = UsualWay, bool forceBlackout = false)
    {
        if (!AreaCamera.IsAlive()) return;
        var underWay = glide;
        StopCameraMove();
        if (immediate || !IsRunning)
        {
            to.ApplyTo(AreaCamera);
            return;
        }
        bool cuts = duration <= 0f && (forceBlackout || cameraTransitionMode == CameraTransitionMode.Blackout);
        if (cuts) menuUiManager = menuUiManager.OrNull() ?? Scenes.Find<MenuUIManager>()!;
        cameraMove = StartRoutine(cuts && menuUiManager != null
            ? CutCameraUnderBlackout(to)
            : AnimateCamera(underWay, to, duration > 0f ? duration : transitionDuration));
    }

    void StopCameraMove()
    {
        StopRoutine(cameraMove);
        (cameraMove, glide) = (null, null);
        menuUiManager.OrNull()?.CancelBriefBlackout();
        EndClosing();
    }

    void EndClosing()
    {
        (Action? due, atCut, closes) = (atCut, null, false);
        due?.Invoke();
    }

    // A glide that is cut short goes on beneath the new one, so that the camera never stops dead on its way.
    IEnumerator AnimateCamera(Func<float, CameraPose>? underWay, CameraPose to, float duration)
    {
        var (start, elapsed) = (CameraPose.Of(AreaCamera), 0f);
        glide = seconds =>
        {
            elapsed += seconds;
            return CameraPose.Lerp(underWay?.Invoke(seconds) ?? start, to, MenuMotion.Ease(Maths.Clamp01(elapsed / duration)));
        };
        yield return MenuMotion.Over(duration, _ => glide(MenuMotion.Step).ApplyTo(AreaCamera));
        (cameraMove, glide) = (null, null);
    }

    IEnumerator CutCameraUnderBlackout(CameraPose to)
    {
        closes = true;
        yield return menuUiManager.RunBriefBlackout(Jump, blackoutTransitionDuration);
        cameraMove = null;

        void Jump()
        {
            to.ApplyTo(AreaCamera);
            EndClosing();
        }
    }
}
