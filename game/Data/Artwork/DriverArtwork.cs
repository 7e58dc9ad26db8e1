namespace Vantor.Data;

/// <summary>A blurred figure that stands for a driver whom the story does not know.</summary>
public sealed class UnknownDriverDefinition : Asset, IIdentified
{
    public string id = "";
    public int order;
    public string artwork = "";    // paths, loaded on use
    public string portrait = "";
    public string mapFace = "";

    public new string Id => id.OrIfEmpty(Name);
    public Sprite? Portrait => Assets.Load<Sprite>(portrait) ?? Artwork;

    public int Order => order;
    public Sprite? Artwork => Assets.Load<Sprite>(artwork);
    public Sprite? MapFace => Assets.Load<Sprite>(mapFace);
}

/// <summary>Picks the pictures of an opponent: their character's, their own, or a stranger's that is always the same for them.</summary>
public static class DriverArtwork
{
    /// <summary>A character's further sheets begin with the name of their own, such as "DeroduCup".</summary>
    public static CharacterDefinition? CharacterFor(BotDriverDefinition driver)
    {
        if (driver == null) return null;
        CharacterDefinition? byPrefix = null;
        foreach (var character in ContentRegistry.Characters)
        {
            if (character.Driver == driver) return character;
            if (character.Driver != null && driver.Name.StartsWith(character.Driver.Name, StringComparison.Ordinal)) byPrefix ??= character;
        }
        return byPrefix;
    }

    public static bool IsAnonymous(BotDriverDefinition driver) => driver != null && CharacterFor(driver) == null;

    public static UnknownDriverDefinition? UnknownFace(string key, int slot)
    {
        var faces = ContentRegistry.UnknownDrivers;
        uint hash = (Fnv.Hash32(key.AsSpan()) ^ (uint)slot) * Fnv.Prime32;
        return faces.Length == 0 ? null : faces[hash % (uint)faces.Length];
    }

    public static Sprite? FullBody(BotDriverDefinition driver)
    {
        if (CharacterFor(driver) is { } character) return character.FullBody ?? character.Portrait;
        return driver == null ? null : driver.Portrait ?? UnknownFace(driver.Id, 0)?.Artwork;
    }

    public static Sprite? Portrait(BotDriverDefinition driver)
    {
        if (CharacterFor(driver) is { } character) return character.Portrait ?? character.FullBody;
        return driver == null ? null : driver.Portrait ?? UnknownFace(driver.Id, 0)?.Portrait;
    }
}
