using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>The rival's name and gap. Once he has stayed in sight ahead for a moment, it floats over his car.</summary>
public sealed class PursuitReadout : Component
{
    // It takes more to start floating than to stay.
    const float MinExitMetres = 3f, MaxReentryFraction = 0.9f;
    const float GrowingGapRate = -0.5f;

    /// <summary>Of cars side by side, now one is nearer and now the other. The name leaves its car once that has held for so long.</summary>
    const float SteadySeconds = 0.3f;
    const float FiguresRoom = 146f, WidestTag = 390f;

    /// <summary>The route runs along the left edge, and would strike out the name's first letter.</summary>
    const float RouteRoom = 140f;

    [Authored] Text nameLabel, metresLabel, secondsLabel, relationLabel;
    [Authored] OpacityGroup group;
    [Authored] float strikingDistanceMetres = 15f, droppedMetres = 60f;
    [Authored] float floatMinMetres = 5f, floatMaxMetres = 100f, floatAfterSeconds = 1.5f, floatBlendSeconds = 0.35f;
    [Authored] Vector2 floatScaleNearFar = new(1f, 0.55f);
    [Authored] float floatHeight = 0.5f;    // metres above the car's origin
    [Authored] float floatScreenMargin = 0.08f;

    Node? floatTarget;
    float floatGap, aheadTimer, blend, otherFor, shownMetres, shownSeconds;
    bool floatRivalAhead;

    public bool InStrikingDistance { get; private set; }
    public bool Dropped { get; private set; }
    public bool Floating { get; private set; }

    /// <summary>It floats in a moment, if the rival stays in sight.</summary>
    public bool IsDue => aheadTimer > 0f;

    /// <summary>While set it fades out: the banner may stand where it floats, or its figures mean nothing yet.</summary>
    public bool GivesWay { get; set; }

    // After the camera has moved, or the tag would trail its car by a frame.
    protected override int Order => int.MaxValue;

    public void SetGap(string rivalName, float metres, float seconds, float closingRate, bool rivalIsAhead, Node? rivalCar)
    {
        otherFor = group.Alpha > 0f && rivalCar != floatTarget ? otherFor + Time.Frame : 0f;
        if (otherFor > 0f) return;
        (floatTarget, floatGap, floatRivalAhead) = (rivalCar, metres, rivalIsAhead);
        (InStrikingDistance, Dropped) = (metres <= strikingDistanceMetres, metres >= droppedMetres);
        FeedbackTone tone = Dropped && rivalIsAhead ? FeedbackTone.Danger
            : InStrikingDistance ? FeedbackTone.Good
            : closingRate < GrowingGapRate ? FeedbackTone.Caution
            : FeedbackTone.Info;
        Color color = FeedbackPalette.Pulsed(tone, Dropped ? 1f : 0.5f);
        nameLabel?.Value = rivalName;
        FitName();
        relationLabel?.Value = rivalIsAhead ? "AHEAD" : "BEHIND";
        metresLabel.Tint = color;
        secondsLabel.Tint = color;
        HudText.ShowInt(metresLabel, Maths.RoundToInt(HudText.Steady(ref shownMetres, metres, step: 1f)), " m");
        seconds = HudText.Steady(ref shownSeconds, seconds, step: 0.1f);
        HudText.ShowFixed(secondsLabel, seconds < 0f ? "-" : "", MathF.Abs(seconds), decimals: 1, "s");
    }

    // No wider than it must be: behind it are the road and the cars further ahead.
    void FitName()
    {
        if (nameLabel == null) return;
        UiRect own = Node.Rect();
        float width = MathF.Min(MathF.Ceiling(nameLabel.PreferredWidth) + FiguresRoom, WidestTag);
        if (own.Width != width) own.Width = width;
    }

    public void ResetState()
    {
        (InStrikingDistance, Dropped, floatTarget) = (false, false, null);
        ResetFloat();
    }

    public void ResetFloat()
    {
        aheadTimer = 0f;
        blend = 0f;
        Floating = false;
        group.Alpha = 0f;
    }

    protected override void OnDisable() => ResetFloat();

    protected override void OnLateFrame()
    {
        bool seen = TryProjectOverRival(out Vector2 pixel);
        (float nearest, float furthest) = Floating ? (MinExitMetres, floatMaxMetres) : (floatMinMetres, floatMaxMetres * MaxReentryFraction);
        bool candidate = seen && otherFor < SteadySeconds && floatRivalAhead && floatGap >= nearest && floatGap <= furthest;
        aheadTimer = candidate ? aheadTimer + Time.UnscaledFrame : 0f;
        Floating = candidate && aheadTimer >= floatAfterSeconds;
        blend = Maths.MoveTowards(blend, Floating && !GivesWay ? 1f : 0f, Time.UnscaledFrame / floatBlendSeconds);
        group.Alpha = Maths.SmoothStep(blend);
        if (!seen) return;
        UiRect own = Node.Rect(), screen = own.Parent!;
        float scale = Maths.Remap(floatGap, floatMinMetres, floatMaxMetres, floatScaleNearFar.X, floatScaleNearFar.Y);
        Vector2 place = screen.ScreenToLocal(pixel);
        place.X = MathF.Max(place.X, screen.Local.Min.X + RouteRoom + scale * own.Width / 2f);
        (own.LocalPosition, Node.LocalScale) = (place, new Vector3(scale));
    }

    bool TryProjectOverRival(out Vector2 pixel)
    {
        pixel = default;
        if (floatTarget.OrNull() is not { IsActiveInTree: true } || Camera.Main is not { } camera) return false;
        Vector3 seen = camera.WorldToScreen(floatTarget!.Position + Vector3.Up * floatHeight);
        pixel = seen.XY;
        return seen.Z > 0f && Rect.FromCenter(camera.PixelRect.Center, camera.PixelRect.Size * (1f - 2f * floatScreenMargin)).Contains(pixel);
    }
}
