using Vantor.Race;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What the bar shows: a thumb that turns like a wheel, the player's own steering wheel, and sides that light up.
public sealed partial class UISteeringJoystick
{
    const float TouchedThumbAlpha = 1f, IdleThumbAlpha = 0.8f;
    const float maxVisualRotation = 360f, VisualSnap = 0.0005f;

    /// <summary>Above the gauge, which the thumb can reach.</summary>
    const int WheelSortingOrder = 11;

    [Authored] UiRect thumbRect;

    /// <summary>Reaches from the bar up to a raised thumb, so that it does not float over the road by itself.</summary>
    [Authored(Optional = true)] UiRect thumbStem;
    [Authored] Graphic thumbImage;
    [Authored(Optional = true)] Graphic PatternLeft, PatternRight;
    [Authored] float visualSmoothing = 28f, releaseVisualSmoothing = 7f;
    [Authored] float biasVisualTravel = 325f;
    [Authored] float patternMinAlpha = 0.15f, patternFadeSpeed = 10f;

    /// <summary>The thumb fades as it nears the wheel's picture; without a distance, from where the two touch.</summary>
    [Authored] float wheelFadeMinAlpha, wheelFadeDistance;

    float visualSteerValue, visualHeightValue;
    bool joystickVisualsHidden;
    Image wheelImage;
    OpacityGroup? thumbOpacity;
    TutorialGestureKind demoKind;
    float demoStartTime;

    public bool DemoPlaying => demoKind != TutorialGestureKind.None;
    public float DemoTime => Time.UnscaledNow - demoStartTime;

    bool ShowsWheel => wheelImage != null && wheelImage.Node.Active;

    /// <summary>Lets the thumb perform a gesture for as long as nobody holds the bar.</summary>
    public void PlayDemo(TutorialGestureKind kind)
    {
        if (kind != demoKind) (demoKind, demoStartTime) = (kind, Time.UnscaledNow);
    }

    public void StopDemo() => demoKind = TutorialGestureKind.None;

    public void SetJoystickVisualsHidden(bool hidden)
    {
        joystickVisualsHidden = hidden;
        foreach (var graphic in barRect.Node.FindAllInChildren<Graphic>())
            graphic.Enabled = !hidden || graphic == (ShowsWheel ? wheelImage : thumbImage);
    }

    /// <summary>Shows the steering wheel that is chosen for the current car, if it has a picture.</summary>
    public void ApplySelectedVisual()
    {
        var wheel = SelectionState.SelectedSteeringWheelForCurrentCar;
        bool show = wheel?.Image != null;
        if (show)
        {
            wheelImage ??= CreateWheelVisual();
            (wheelImage.Sprite, wheelImage.Color) = (wheel!.Image, wheel.tint.WithAlpha(1f));
        }
        wheelImage?.Node.Active = show;
        SetJoystickVisualsHidden(joystickVisualsHidden);
    }

    /// <summary>These rectangles are in pixels from the top left of the screen.</summary>
    public bool TryGetScreenRect(out Rect rect) => TryMeasure(barRect ?? dragAreaRect, out rect);

    public bool TryGetThumbScreenRect(out Rect rect) => TryMeasure(thumbRect, out rect);

    /// <summary>The bar and the field above it in which a thumb slides.</summary>
    public bool TryGetReachScreenRect(out Rect rect)
    {
        if (!TryMeasure(barRect, out rect)) return false;
        float reach = TutorialStickDemo.UpReach * biasVisualTravel + thumbRect.Height / 2f;
        float pixels = reach * rect.Height / MathF.Max(barRect.Height, 1f);
        rect = new(rect.X, rect.Y - pixels, rect.Width, rect.Height + pixels);
        return true;
    }

    static bool TryMeasure(UiRect element, out Rect rect)
    {
        rect = element != null && element.Node.IsActiveInTree ? element.ScreenRect : default;
        rect.Y = Screen.Height - rect.YMax;
        return rect.Width > 0f && rect.Height > 0f;
    }

    void PrepareVisuals()
    {
        KeepAboveCluster(thumbRect.Node);
        thumbOpacity = thumbImage.Node.GetOrAdd<OpacityGroup>();
        FadePatterns(1f);
    }

    static void KeepAboveCluster(Node node)
    {
        var canvas = node.GetOrAdd<Canvas>();
        (canvas.OwnSorting, canvas.SortingOrder) = (true, WheelSortingOrder);
    }

    Image CreateWheelVisual()
    {
        var node = new Node("SteeringWheelVisual", thumbRect.Node.Parent) { SiblingIndex = thumbRect.Node.SiblingIndex + 1 };
        node.Rect().Pivot = thumbRect.Pivot;
        node.Rect().Set(thumbRect.AnchorMin, thumbRect.AnchorMax, Vector2.Zero, thumbRect.SizeOffset);
        KeepAboveCluster(node);
        return node.Add(new Image { PreserveAspect = true, Touchable = false });
    }

    void UpdateVisuals(float dt)
    {
        UpdateThumbMotion(dt);
        thumbOpacity?.Alpha = (IsPressed || DemoPlaying ? TouchedThumbAlpha : IdleThumbAlpha) * WheelProximityFade();
        FadePatterns(Smooth.Factor(patternFadeSpeed, dt));
    }

    void UpdateThumbMotion(float dt)
    {
        if (IsPressed) GlideThumb(targetSteerValue, verticalInputEnabled ? EffectiveHeightTarget() : 0f, visualSmoothing, dt);
        else if (DemoPlaying)
        {
            var pose = TutorialStickDemo.Pose(demoKind, DemoTime);
            PlaceThumb(pose.Steer, pose.Lift);
        }
        else if (CarJoystickDriver_V2.Active?.Car is { } car)
            GlideThumb(car.SteeringInput, verticalInputEnabled ? car.SlideCommitInput : 0f, releaseVisualSmoothing, dt);
        else GlideThumb(GameManager.Instance?.PlayerCar?.VisualFrontWheelSteerNormalized ?? steer.Smoothed, 0f, releaseVisualSmoothing, dt);
    }

    void GlideThumb(float steering, float lift, float rate, float dt)
    {
        PlaceThumb(Glide(visualSteerValue, steering), Glide(visualHeightValue, lift));

        float Glide(float from, float to) => MathF.Abs(to - from) <= VisualSnap ? to : Smooth.Towards(from, to, rate, dt);
    }

    void PlaceThumb(float steering, float lift)
    {
        (visualSteerValue, visualHeightValue) = (steering, lift);
        if (!thumbRect.IsAlive() || !barRect.IsAlive()) return;
        thumbRect.Position = new(steering * HalfTravel, lift * biasVisualTravel);
        if (thumbStem != null) (thumbStem.Position, thumbStem.Height) = (new(steering * HalfTravel, 0f), lift * biasVisualTravel);
        thumbRect.Node.LocalRotation = Turn.AboutForward(-maxVisualRotation * steering);
        wheelImage?.Node.LocalRotation = thumbRect.Node.LocalRotation;
    }

    float WheelProximityFade()
    {
        if (!ShowsWheel) return 1f;
        float distance = wheelFadeDistance > 0f ? wheelFadeDistance : (thumbRect.Width + wheelImage.Rect.Width) / 2f;
        return distance <= 0f
            ? 1f
            : SmoothStep(wheelFadeMinAlpha, 1f, Vector2.Distance(thumbRect.Position, wheelImage.Rect.Position) / distance);
    }

    void FadePatterns(float share)
    {
        Fade(PatternLeft, -visualSteerValue);
        Fade(PatternRight, visualSteerValue);

        // The tint multiplies the authored colour, whose opacity is the pattern's brightest.
        void Fade(Graphic pattern, float steering) =>
            pattern?.Alpha = Lerp(pattern.Alpha, Lerp(patternMinAlpha / MathF.Max(pattern.Color.A, patternMinAlpha), 1f, steering), share);
    }
}
