namespace Vantor.UI.Widgets;

/// <summary>
/// Dresses a picture card: as it is chosen its picture brightens, its rim glows, and its foot warms into the button to
/// press.
/// </summary>
public sealed class CardLook : Component
{
    const float EaseRate = 14f;

    static readonly Color QuietFoot = Color.FromRgb(0x0C2A42), ChosenRim = Color.FromRgb(0xBDF3FF), Glow = Color.FromRgb(0x59D9FF);
    static readonly Color QuietInk = Color.FromRgb(0xEDF5FA), LockedInk = Color.FromRgb(0x7F91A8);
    static readonly Color Dimmed = new(0.55f, 0.58f, 0.64f), Darkened = new(0.24f, 0.27f, 0.33f);

    [Authored] bool chosen, locked;
    [Authored] Vector4 cut = new(44f, 20f, 44f, 20f);
    [Authored] Color quietRim = Color.FromRgb(0x3C6C88);

    // Each as it is while another card is chosen, and while this one is.
    [Authored] Vector2 footHeight = new(118f, 168f), labelSize = new(50f, 84f);
    [Authored] Plate back, foot, frame;
    [Authored] CutImage picture;
    [Authored] Graphic footLine, mark;
    [Authored] Text label;
    [Authored] OpacityGroup lockSign;

    Button? button;
    float blend, glow, shade;
    float? markGap;

    public bool Chosen { get => chosen; set => chosen = value; }
    public bool Locked { get => locked; set => locked = value; }

    /// <summary>The button to press is elsewhere on the screen, so the foot stays cool.</summary>
    public bool CoolFoot { get; set; }

    float Target => chosen ? 1f : 0f;
    float GlowTarget => chosen && !KeyCursor.StandsElsewhere(Node) ? 1f : 0f;
    float ShadeTarget => locked ? 1f : 0f;

    public void Set(bool isChosen, bool isLocked, bool immediate)
    {
        (chosen, locked) = (isChosen, isLocked);
        if (immediate) Arrive();
    }

    /// <summary>Writes the level that opens the card below its lock.</summary>
    public void ShowLevel(int level) => lockSign.Node.FindInChildren<Text>()?.Value = ContentLocks.Label(level);

    protected override void OnEnable()
    {
        button = Node.FindInParents<Button>();
        Arrive();
    }

    protected override void OnLateFrame()
    {
        if (button != null) ((ITouchLit)foot).ShowTouch(button.IsHovered && !locked, button.IsPressed);
        if (blend == Target && glow == GlowTarget && shade == ShadeTarget) return;
        (blend, glow, shade) = (Eased(blend, Target), Eased(glow, GlowTarget), Eased(shade, ShadeTarget));
        Show();
    }

    static float Eased(float from, float to)
    {
        float eased = Smooth.Towards(from, to, EaseRate, Time.UnscaledFrame);
        return Math.Abs(eased - to) < 0.002f ? to : eased;
    }

    void Arrive()
    {
        (blend, glow, shade) = (Target, GlowTarget, ShadeTarget);
        Show();
    }

    void Show()
    {
        back.Cut = frame.Cut = cut;
        back.Halo = Glow.WithAlpha(glow);
        frame.Rim = Color.Lerp(quietRim, ChosenRim, glow);
        frame.RimWidth = Maths.Lerp(4f, 6f, glow);
        picture.Cut = cut with { Z = 0f, W = 0f };
        picture.Tint = Color.Lerp(Color.Lerp(Dimmed, Color.White, blend), Darkened, shade);
        lockSign.Node.Active = shade > 0f;
        lockSign.Alpha = shade;
        ShowFoot(warmth: CoolFoot ? 0f : blend * (1f - shade));
    }

    void ShowFoot(float warmth)
    {
        var act = SlabColors.Of(SlabKind.Act);
        foot.Rect.Height = Maths.Lerp(footHeight.X, footHeight.Y, blend);
        picture.Rect.OffsetMin = picture.Rect.OffsetMin.WithY(foot.Rect.Height);
        foot.Cut = cut with { X = 0f, Y = 0f };
        foot.Top = Color.Lerp(QuietFoot, act.Upper, warmth);
        foot.Bottom = Color.Lerp(QuietFoot, act.Lower, warmth);
        footLine.Tint = Color.Lerp(quietRim, act.TopLine, warmth);

        label.FontSize = Maths.Lerp(labelSize.X, labelSize.Y, blend);
        label.Tint = mark.Tint = Color.Lerp(Color.Lerp(QuietInk, act.Ink, warmth), LockedInk, shade);
        mark.Node.Active = warmth > 0.01f;
        mark.Rect.Size = new Vector2(label.FontSize * 0.78f * warmth);

        // It shrinks with the mark, or the word would hop as that goes.
        if (mark.Node.Parent?.Get<RowLayout>() is { } caption) caption.Spacing = (markGap ??= caption.Spacing) * warmth;
    }
}
