/*
 * Turns drags, pinches and double taps into moves of the orbit camera, and runs the hint that
 * teaches dragging. OnBind and OnUnbind of the other half attach and detach the handlers, and
 * OnShow calls ResetHint. The first use of the surface starts the fade, which Tick then carries to
 * its end.
 */
using Vantor.Places;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// Walking round the car. The surface reports the mouse's wheel as a pinch.
public sealed partial class CarVisitScreenView
{
    public const string HintSeenKey = "Vantor.CarVisit.HintSeen";

    [Authored] OrbitGestureSurface gestureSurface;
    [Authored] OpacityGroup dragHint;
    [Authored] float hintFadeSeconds = 0.35f;

    bool hintFading;

    /// <summary>
    /// Null while the confirmation is open or no area is staged, so gestures then do nothing.
    /// </summary>
    CarVisitOrbitCamera? Orbit => IsConfirmShown ? null : area.OrNull()?.Orbit;

    public override void Tick()
    {
        if (!hintFading) return;
        // Unscaled time keeps the fade going while the game is paused; from 1 to 0 takes
        // hintFadeSeconds.
        dragHint.Alpha = Maths.MoveTowards(dragHint.Alpha, 0f, Time.UnscaledFrame / hintFadeSeconds);
        dragHint.Node.Active = hintFading = dragHint.Alpha > 0f;
    }

    void BindGestures()
    {
        gestureSurface.Orbited += OnOrbit;
        gestureSurface.Pinched += OnPinch;
        gestureSurface.DoubleTapped += OnDoubleTap;
        gestureSurface.Used += OnSurfaceUsed;
    }

    void UnbindGestures()
    {
        gestureSurface.Orbited -= OnOrbit;
        gestureSurface.Pinched -= OnPinch;
        gestureSurface.DoubleTapped -= OnDoubleTap;
        gestureSurface.Used -= OnSurfaceUsed;
    }

    void ResetHint()
    {
        // Shown only until the first use has been stored, and not to a player whose last input was
        // a gamepad.
        bool helps = !Preferences.Has(HintSeenKey) && Input.LastDevice != InputDevice.Gamepad;
        (dragHint.Node.Active, dragHint.Alpha, hintFading) = (helps, helps ? 1f : 0f, false);
    }

    void OnOrbit(Vector2 delta) => Orbit?.Orbit(delta);

    void OnPinch(float delta) => Orbit?.Pinch(delta);

    void OnDoubleTap() => Orbit?.ResetView(immediate: false);

    void OnSurfaceUsed()
    {
        // The fade starts once per showing, so further drags neither restart it nor store the key
        // again.
        if (!dragHint.Node.Active || hintFading) return;
        hintFading = true;
        Preferences.SetInt(HintSeenKey, 1);
    }
}
