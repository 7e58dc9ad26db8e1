/*
 * Holds a story chapter's authored fields and derives from them what a screen shows. Texts go
 * through ContentLocalization, with the asset's Name in place of an empty id or display name, and
 * a missing picture falls back to a more general one.
 */
namespace Vantor.Data;

/// <summary>One chapter of the story.</summary>
public sealed class StoryChapterDefinition : Asset, IIdentified
{
    public string id = "";
    public string displayName = "";
    public string subtitle = "";
    public string description = "";
    public int season = 1;    // 0: the prologue
    public int order;
    public CharacterDefinition iconCharacter;
    public Sprite iconOverride;
    public Sprite artwork;

    public new string Id => id.OrIfEmpty(Name);
    public string DisplayName => ContentLocalization.Field(this, "chapter", "displayName", displayName.OrIfEmpty(Name));
    public string Subtitle => ContentLocalization.Field(this, "chapter", "subtitle", subtitle);
    public string Description => ContentLocalization.Field(this, "chapter", "description", description);
    /// <summary>
    /// A negative season reads as 0, in step with IsPrologue, which takes anything below 1.
    /// </summary>
    public int Season => Math.Max(season, 0);
    public bool IsPrologue => season < 1;
    /// <summary>
    /// Without an override the full body comes before the portrait; with no character either, there
    /// is no icon.
    /// </summary>
    public Sprite? Icon => iconOverride ?? iconCharacter?.FullBody ?? iconCharacter?.Portrait;
    public Sprite? CardArt => artwork ?? Icon;

    public int Order => order;
    public CharacterDefinition IconCharacter => iconCharacter;
    public Sprite Artwork => artwork;
}
