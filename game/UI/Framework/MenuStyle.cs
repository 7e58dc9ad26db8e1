namespace Vantor.UI.Framework;

/// <summary>The colours that menu code paints with.</summary>
public static class MenuStyle
{
    public static readonly Color Panel = new(0.02f, 0.07f, 0.16f, 0.9f);
    public static readonly Color ButtonBg = new(0.12f, 0.13f, 0.17f);
    public static readonly Color ButtonSelected = new(0.35f, 0.85f, 1f);
    public static readonly Color Text = new(0.93f, 0.96f, 0.98f);
    public static readonly Color Muted = new(0.72f, 0.8f, 0.86f);
    public static readonly Color Accent = new(0.35f, 0.85f, 1f);
    public static readonly Color Go = new(0.35f, 1f, 0.75f);
    public static readonly Color Done = new(0.45f, 1f, 0.6f);
    public static readonly Color Money = new(1f, 0.84f, 0.3f);

    /// <summary>For lines that are no one sentence: the first becomes a small caption above the rest.</summary>
    public static string? Captioned(string? lines) => lines?.IndexOf('\n') is > 0 and var end
        ? $"<size=66%><color=#B8CCDB>{lines[..end]}</color></size>{lines[end..]}"
        : lines;
}
