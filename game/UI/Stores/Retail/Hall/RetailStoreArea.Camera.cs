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
            : AnimateCamera(to, duration > 0f ? duration : transitionDuration));
    }

    void StopCameraMove()
    {
        StopRoutine(cameraMove);
        cameraMove = null;
        menuUiManager.OrNull()?.CancelBriefBlackout();
        EndClosing();
    }

    void EndClosing()
    {
        (Action? due, atCut, closes) = (atCut, null, false);
        due?.Invoke();
    }

    IEnumerator AnimateCamera(CameraPose to, float duration)
    {
        var from = CameraPose.Of(AreaCamera);
        yield return MenuMotion.Over(duration, t => CameraPose.Lerp(from, to, MenuMotion.Ease(t)).ApplyTo(AreaCamera));
        cameraMove = null;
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
