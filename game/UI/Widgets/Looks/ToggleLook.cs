namespace Vantor.UI.Widgets;

/// <summary>Blends a chip, tab or switch between its off and on look as the <see cref="Toggle"/> on its node changes.</summary>
public sealed class ToggleLook : Component
{
    [Authored] float seconds = 0.1f;
    [Authored] Plate plate;
    [Authored] Tones off = new(), on = new();
    [Authored] Graphic[] inked = [];
    [Authored(Optional = true)] Graphic mark;
    [Authored(Optional = true)] UiRect knob;
    [Authored] float knobTravel;

    Toggle? toggle;
    float blend;

    float Target => toggle is { IsOn: true } ? 1f : 0f;

    protected override void OnEnable()
    {
        toggle = Node.Get<Toggle>();
        Show(Target);
    }

    protected override void OnLateFrame()
    {
        if (blend != Target) Show(Maths.MoveTowards(blend, Target, Time.UnscaledFrame / Math.Max(seconds, 0.001f)));
    }

    void Show(float share)
    {
        blend = share;
        plate.Top = Color.Lerp(off.top, on.top, share);
        plate.Bottom = Color.Lerp(off.bottom, on.bottom, share);
        plate.Rim = Color.Lerp(off.rim, on.rim, share);
        plate.RimWidth = Maths.Lerp(off.rimWidth, on.rimWidth, share);
        foreach (var graphic in inked)
            graphic.Tint = Color.Lerp(off.ink, on.ink, share);
        mark?.Alpha = share;
        knob?.Position = new Vector2((Maths.SmoothStep(share) - 0.5f) * knobTravel, 0f);
    }

    /// <summary>The plate's colours and that of the words, icons or knob on it.</summary>
    public sealed class Tones
    {
        public Color top, bottom, rim, ink = Color.White;
        public float rimWidth = 4f;
    }
}
