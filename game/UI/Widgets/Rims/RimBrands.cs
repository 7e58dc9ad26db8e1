namespace Vantor.UI.Widgets;

/// <summary>The makers whose names begin a rim's name, and their wordmarks.</summary>
public static class RimBrands
{
    const string ArtPath = "UI/Brands/";

    static readonly string[] Names = ["Caldric", "Gravlen", "Verren", "Yoraku"];
    static readonly Sprite?[] Logos = new Sprite?[Names.Length];
    static readonly bool[] Loaded = new bool[Names.Length];

    static RimBrands() => GameLoop.Resetting += () => Array.Clear(Loaded);

    /// <returns>-1 unless the name's first word is a brand.</returns>
    public static int IndexOf(string displayName)
    {
        int index = Names.Length - 1;
        while (index >= 0 && !IsOf(displayName, Names[index])) index--;
        return index;
    }

    public static Sprite? LogoAt(int index)
    {
        if (Loaded[index]) return Logos[index];
        (Logos[index], Loaded[index]) = (Assets.Load<Sprite>(ArtPath + Names[index]), true);
        if (Logos[index] == null) Log.Warning($"[RimBrands] No wordmark at {ArtPath}{Names[index]}.");
        return Logos[index];
    }

    public static Sprite? LogoOf(string displayName) => IndexOf(displayName) is >= 0 and var index ? LogoAt(index) : null;

    /// <summary>The wordmark without a margin, which is how ours are drawn anyway.</summary>
    public static Sprite? MarkOf(string displayName) => LogoOf(displayName);

    /// <summary>Without a wordmark the whole name stays the label.</summary>
    public static void Split(string displayName, out Sprite? logo, out string label)
    {
        logo = LogoOf(displayName);
        label = logo == null ? displayName ?? "" : displayName[Names[IndexOf(displayName)].Length..].TrimStart();
    }

    public static void Apply(Image slot, Sprite? logo)
    {
        if (slot != null) (slot.Sprite, slot.PreserveAspect, slot.Node.Active) = (logo, true, logo != null);
    }

    static bool IsOf(string displayName, string brand) => displayName?.StartsWith(brand, StringComparison.OrdinalIgnoreCase) == true
        && (displayName.Length == brand.Length || char.IsWhiteSpace(displayName[brand.Length]));
}
