/*
 * Keeps a target share for the player and moves the drawn share towards it in OnLateFrame, which
 * sizes both fills and places the notch and the tag. SetScores and SetRivalOnly only change the
 * target, the labels and the watching state. Enabling the bar resets it, and the first frame after
 * that jumps to the target without easing. layoutDirty forces a new layout where the share itself
 * has hardly moved.
 */
namespace Vantor.UI.Hud;

/// <summary>Two scores pulling at one bar: the player's from the left, the rival's from the right.</summary>
public sealed class DriftTugBar : Component
{
    /// <summary>
    /// At 1000 to 600 the divisor is 800, tanh(0.5) is about 0.46 and the share is 0.68. At 10000
    /// to 9600 the divisor is 4900 and the share only 0.53. The lean keeps the share between 0.1
    /// and 0.9, and SmallestScale keeps the divisor above zero at 0 to 0.
    /// </summary>
    const float WidestLean = 0.4f, SmallestScale = 800f, ScaleShare = 0.25f, SmallestMove = 0.0002f;
    /// <summary>
    /// Stands for nothing shown yet, so the first SetScores after a reset raises PointsChanged even
    /// at 0 to 0.
    /// </summary>
    const int NoPoints = int.MinValue;

    [Authored] UiRect bar, youFill, rivalFill, notch;
    [Authored] Graphic notchGlow;
    [Authored] Text youLabel, youPoints, rivalLabel, rivalPoints;
    [Authored(Optional = true)] Text splitTag, keepLeftOf;
    [Authored] Color youColor = new(0.349f, 0.851f, 1f), rivalColor = new(1f, 0.294f, 0.361f), evenColor = new(0.933f, 0.965f, 0.984f);
    [Authored] float easeSeconds = 0.25f, glowAlpha = 0.6f, tagGap = 16f;

    float target = 0.5f, velocity;
    float? split;
    int youShown = NoPoints, rivalShown = NoPoints;
    bool watching, layoutDirty;
    string shownName;

    /// <summary>The player's points and the rival's. It is not raised while the rival is watched.</summary>
    public event Action<int, int> PointsChanged;

    /// <summary>The player's share of the bar. A lead counts for less as the totals grow.</summary>
    public static float Split(float you, float rival) =>
        0.5f + WidestLean * MathF.Tanh((you - rival) / MathF.Max(SmallestScale, (you + rival) * ScaleShare));

    public void SetScores(float you, float rival)
    {
        SetWatching(false);
        target = Split(you, rival);
        (int yours, int theirs) = (Maths.RoundToInt(you), Maths.RoundToInt(rival));
        HudText.ShowInt(youPoints, yours);
        HudText.ShowInt(rivalPoints, theirs);
        // The rounded points are compared, so the glow agrees with the numbers on show.
        notchGlow.Tint = (yours > theirs ? youColor : yours < theirs ? rivalColor : evenColor).WithAlpha(glowAlpha);
        if ((yours, theirs) == (youShown, rivalShown)) return;
        (youShown, rivalShown) = (yours, theirs);
        PointsChanged.Raise(yours, theirs);
    }

    /// <summary>While the player watches the rival's run, the whole bar is the rival's.</summary>
    public void SetRivalOnly(float rival)
    {
        SetWatching(true);
        (target, rivalShown) = (0.5f, Maths.RoundToInt(rival));
        HudText.ShowInt(rivalPoints, rivalShown);
    }

    public void SetRivalName(string displayName)
    {
        if (string.IsNullOrEmpty(displayName) || displayName == shownName) return;
        (shownName, rivalLabel.Value) = (displayName, displayName.ToUpperInvariant());
    }

    public void MarkLayoutDirty() => layoutDirty = true;

    public void ResetBar()
    {
        velocity = 0f;
        target = 0.5f;
        split = null;
        youShown = NoPoints;
        rivalShown = NoPoints;
        layoutDirty = true;
    }

    protected override void OnEnable() => ResetBar();

    protected override void OnLateFrame()
    {
        float share = split is { } before ? Smooth.Damp(before, target, ref velocity, easeSeconds, Time.UnscaledFrame) : target;
        // ResetBar clears split and sets layoutDirty together, so split has a value whenever this
        // test reads it.
        if (!layoutDirty && MathF.Abs(share - split!.Value) < SmallestMove) return;
        (split, layoutDirty) = (share, false);
        float width = bar.Width;
        youFill.Width = width * share;
        rivalFill.Width = watching ? width : width * (1f - share);
        notch.Position = notch.Position.WithX(width * share);
        if (splitTag != null) PlaceTag(share, width);
    }

    void SetWatching(bool value)
    {
        // The rival's fill has another width while watched, so a change needs a layout; the or
        // keeps a request that is still waiting.
        layoutDirty |= value != watching;
        watching = value;
        youFill.Node.Active = youPoints.Node.Active = youLabel.Node.Active = notch.Node.Active = !watching;
    }

    void PlaceTag(float share, float width)
    {
        // Positions count from the bar's middle: a tag 100 wide on a bar of 600 may go from -250
        // to 250.
        float half = splitTag.PreferredWidth / 2f, leftmost = half - width / 2f, rightmost = -leftmost;
        if (keepLeftOf is { Node.Active: true })
        {
            float edge = keepLeftOf.Rect.BoundsIn(bar).XMax - bar.Local.Center.X - keepLeftOf.PreferredWidth;
            rightmost = MathF.Min(rightmost, edge - tagGap - half);
        }
        // If the neighbour leaves too little room, rightmost falls below leftmost; the inner Max
        // keeps the range in order and the left limit wins.
        splitTag.Rect.Position = splitTag.Rect.Position.WithX(Maths.Clamp((share - 0.5f) * width, leftmost, MathF.Max(leftmost, rightmost)));
    }
}
