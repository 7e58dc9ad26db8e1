/*
 * Turns a line of dialogue into the text to show. The sentence is looked up in the chosen locale,
 * or taken from the line itself if it has no id, and then its references are replaced by names,
 * either plain or with colour and face markup. Rich names are kept by token for one sprite sheet
 * at a time.
 */
namespace Vantor.Localization;

public static partial class ContentLocalization
{
    const string TeamKind = "team:";

    static readonly Dictionary<string, string> RichNames = [];
    static SpriteSheet richFaces;

    public static string CharacterRole(CharacterDefinition character) => character?.Role ?? "";

    /// <summary>A line in the chosen locale, with its references still in it.</summary>
    public static string DialogueSentence(DialogueDefinition dialogue, DialogueLine line) =>
        dialogue == null || string.IsNullOrEmpty(line?.LocalizationId)
            ? line?.Text ?? ""
            : LocalizationService.Get($"dialogue.{AssetKey(dialogue.Id)}.{line.LocalizationId}", line.Text);

    public static string DialogueLine(DialogueDefinition dialogue, DialogueLine line) => ResolveNames(DialogueSentence(dialogue, line));

    /// <summary>A line in which teams and people stand in their colours, people behind their faces.</summary>
    public static string DialogueLineRich(DialogueDefinition dialogue, DialogueLine line, SpriteSheet faces) =>
        Resolve(DialogueSentence(dialogue, line), faces, rich: true);

    /// <summary>
    /// The sheet matters for rich text alone; plain text ignores it.
    /// </summary>
    public static string Resolve(string text, SpriteSheet faces, bool rich) =>
        rich ? Expand(text, entry => RichName(entry.token, entry.text, faces)) : ResolveNames(text);

    public static string RichName(string token, string name, SpriteSheet faces)
    {
        // The stored markup depends on which faces the sheet has, so another sheet empties the
        // store. Callers that alternate between two sheets rebuild the names each time.
        if (faces != richFaces) RichNames.Clear();
        richFaces = faces;
        if (RichNames.TryGetValue(token, out string? known)) return known;
        return RichNames[token] =
            token.StartsWith(TeamKind, StringComparison.Ordinal) ? TeamName(token, name) : PersonName(token, name, faces);
    }

    static string TeamName(string token, string name)
    {
        if (!string.IsNullOrEmpty(name)) name = char.ToUpperInvariant(name[0]) + name[1..];
        // The team prefix ends in a colon, so a second piece exists: "team:abc" gives "abc". A
        // team that isn't registered keeps its capital letter but gets no colour.
        return ContentRegistry.GetTeamById(token.Split(':')[1]) is { } team ? Colored(team.NameColor, name) : name;
    }

    static string PersonName(string token, string name, SpriteSheet faces)
    {
        // A token without a character id, or with one that isn't registered, falls back to the
        // bare name.
        if (References.GetValueOrDefault(token)?.character is not { Length: > 0 } id) return name;
        if (ContentRegistry.GetCharacterById(id) is not { } character) return name;
        string face = "face_" + character.Id;
        // Without a sheet, or without this face in it, the name is still coloured but has no
        // sprite before it.
        return Colored(character.ResolveNameColor(), faces?.Find(face) == null ? name : $"<sprite name=\"{face}\"><space=0.15em>{name}");
    }

    /// <summary>
    /// The no-break tag keeps a face and its name, or a name of several words, on one line.
    /// </summary>
    static string Colored(Color color, string name) => $"<nobr><color=#{color.ToHexRgb()}>{name}</color></nobr>";
}
