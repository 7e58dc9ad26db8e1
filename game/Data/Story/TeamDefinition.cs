/*
 * Holds a crew's authored data and derives what a screen needs from it: localised texts, a logo
 * loaded from its path when asked for, and a name colour made from the team colour.
 */
namespace Vantor.Data;

/// <summary>A crew of characters.</summary>
public sealed class TeamDefinition : Asset, IIdentified
{
    internal static readonly Color NeutralColor = new(0.42f, 0.42f, 0.42f);

    public string id = "";
    public string displayName = "";
    public string description = "";
    public int order;
    public string logo = "";    // a path, loaded on use
    public Color teamColor = NeutralColor;

    public new string Id => id.OrIfEmpty(Name);
    public string DisplayName => ContentLocalization.Field(this, "team", "displayName", displayName.OrIfEmpty(Name));
    public string Description => ContentLocalization.Field(this, "team", "description", description);
    /// <summary>
    /// Goes 45% of the way to white: a neutral channel of 0.42 becomes 0.42 + 0.45 × 0.58 = 0.681.
    /// TeamColor stays as authored.
    /// </summary>
    public Color NameColor => ForLettering(teamColor);

    public int Order => order;
    public Sprite? Logo => Assets.Load<Sprite>(logo);
    public Color TeamColor => teamColor;

    /// <summary>Light enough to be read on a dark plate.</summary>
    internal static Color ForLettering(Color accent) => Color.Lerp(accent, Color.White, 0.45f);
}
