namespace Vantor.UI.Widgets;

/// <summary>
/// The body of a button: a leaning slab in two steps of light on a dark lip. It follows the <see cref="Button"/> on its node,
/// brightening under the mouse, sinking under a finger and turning grey while disabled, and sizes and inks the words and icons on it.
/// </summary>
public sealed class Slab : Graphic
{
    const float LipShare = 0.075f, CutShare = 0.17f, UpperShare = 0.46f;
    const float LineWidth = 3f, PressedDarkening = 0.16f, OverLight = 0.18f;
    const float SinkSeconds = 0.06f, RiseSeconds = 0.12f;
    const float BreathsPerSecond = 0.8f, FaintestBreath = 0.6f;
    const float IconShare = 1.05f, GapShare = 0.3f;    // of the label's size

    static readonly Color ShadowColor = Color.FromRgb(0x00040C, 0.6f), GreyCoin = new(0.55f, 0.6f, 0.66f);

    [Authored] SlabKind kind;
    [Authored] float labelShare = 0.36f;

    // Shown as pressed without a finger on it, as when a tutorial demonstrates it.
    [Authored] bool held;

    // A picture keeps its own colours, where a sign takes those of the words.
    [Authored] bool iconIsPicture;

    [Authored] Plate glow;
    [Authored] RowLayout content;
    [Authored] Text label, price;
    [Authored] Image icon, coin, mark;

    Button? button;
    SlabColors colors;
    float sunk;
    bool over;

    public SlabKind Kind { get => kind; set => kind = value; }

    /// <summary>The size of the words, as a share of the slab's height.</summary>
    public float LabelShare
    {
        get => labelShare;
        set
        {
            labelShare = value;
            ShowParts();
        }
    }

    public bool Held { get => held; set => held = value; }
    public Text Label => label;

    float Lip => MathF.Round(Rect.Height * LipShare);
    bool IsDisabled => button is { Interactable: false };
    bool IsDown => held || button is { IsPressed: true };

    /// <summary>Shows a coin and an amount after the word; no amount hides them.</summary>
    public void SetPrice(Sprite currency, string amount)
    {
        coin.Sprite = currency;
        price.Value = amount;
        ShowParts();
    }

    public override void OnResized()
    {
        base.OnResized();
        ShowParts();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        button = Node.Get<Button>();
        sunk = held ? 1f : 0f;
        ShowParts();
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        if (Change(ref colors, IsDisabled ? SlabColors.Disabled : SlabColors.Of(kind))) ShowInk();
        float step = Time.UnscaledFrame / (IsDown ? SinkSeconds : RiseSeconds);
        if (Change(ref sunk, Maths.MoveTowards(sunk, IsDown ? 1f : 0f, step))) PlaceContent();

        Change(ref over, !IsDisabled && !IsDown && button is { IsHovered: true });

        float breath = 0.5f + 0.5f * MathF.Cos(Time.UnscaledNow * BreathsPerSecond * Maths.Tau);
        glow.Alpha = colors.Glows ? Maths.Lerp(FaintestBreath, 1f, breath) * (1f - sunk) : 0f;
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        var whole = Rect.Local;
        if (colors == null || whole.Width <= 0f || whole.Height <= 0f) return;
        // The face rises the way it leans, so that the lip shows below it alone and the glow begins at the edge.
        Vector2 rise = new Vector2(Text.Lean, 1f) * Lip;
        var foot = new Rect(whole.Min, whole.Size - rise);
        var face = new Rect(foot.Min + rise * (1f - sunk), foot.Size);
        Convex lip = Convex.Leaning(foot, foot.Height * CutShare), body = Convex.Leaning(face, face.Height * CutShare);
        Convex upper = body.Above(face.YMax - face.Height * UpperShare), topLine = body.Above(face.YMax - LineWidth);
        var light = Color.Brightened(1f - PressedDarkening * sunk);

        if (!IsDisabled && !colors.Glows) mesh.Halo(lip.Points, 22f, ShadowColor, drop: 6f);
        var lipInSight = lip.Below(face.YMin + face.Height * CutShare);
        if (sunk < 1f) mesh.Fill(lipInSight.Points, colors.Lip * Color);
        mesh.Fill(body.Points, Lit(colors.Lower) * light);
        mesh.Fill(upper.Points, Lit(colors.Upper) * light);
        mesh.FillHard(topLine.Points, colors.TopLine * light);
        mesh.Rim(body.Points, LineWidth, colors.Rim * light);
    }

    Color Lit(Color tone) => over ? Color.Lerp(tone, Color.White, OverLight) : tone;

    void ShowInk()
    {
        // A tint would blacken the coins inside the words too.
        label.Color = colors.Ink;
        price.Tint = mark.Tint = colors.Ink;
        coin.Tint = IsDisabled ? GreyCoin : Color.White;
        icon.Tint = iconIsPicture ? coin.Tint : colors.Ink;
        glow.Halo = colors.Lower.WithAlpha(0.8f);
    }

    void ShowParts()
    {
        float size = MathF.Round(Rect.Height * labelShare);
        label.FontSize = price.FontSize = size;
        icon.Rect.Size = mark.Rect.Size = coin.Rect.Size = new Vector2(size * IconShare);
        content.Spacing = size * GapShare;

        // A sign that its page has hidden stays hidden.
        if (icon.Sprite == null) icon.Node.Active = false;
        mark.Node.Active = mark.Sprite != null;
        coin.Node.Active = price.Node.Active = price.Value != "";
        glow.Cut = new Vector4((Rect.Height - Lip) * CutShare);
        PlaceContent();
    }

    void PlaceContent()
    {
        float side = Rect.Height * Text.Lean, lift = Lip * (1f - sunk);
        content.Rect.SetOffsets(new Vector2(side, lift), new Vector2(-side, lift - Lip));
    }
}
