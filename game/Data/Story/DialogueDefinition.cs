using Vantor.Audio;

namespace Vantor.Data;

/// <summary>One conversation.</summary>
public sealed class DialogueDefinition : Asset, IIdentified
{
    public string id = "";
    public string title = "";    // title and notes are for the writers
    public string notes = "";
    public string opening = "";    // large words over what was just won or done, before anybody speaks; "{CAR}" is the player's car
    public string openingNote = "";
    public RadioSongDefinition music;
    public List<DialogueLine> lines = [];

    readonly List<int> authoredLineIndexes = [];
    DialogueDefinition filteredCopy;
    DialogueDefinition authored;

    public new string Id => id.OrIfEmpty(Name);
    public string Title => ContentLocalization.ResolveNames(title.OrIfEmpty(Id));
    public bool HasConditionalLines => lines.Exists(line => line is { ShowIf.Length: > 0 });

    /// <summary>For a filtered copy, the dialogue that it was taken from.</summary>
    public DialogueDefinition Authored => authored ?? this;

    public string Opening => ContentLocalization.Field(Authored, "dialogue", nameof(opening), opening);
    public string OpeningNote => ContentLocalization.Field(Authored, "dialogue", nameof(openingNote), openingNote);
    public string Notes => notes;
    public RadioSongDefinition Music => music;
    public IReadOnlyList<DialogueLine> Lines => lines;

    public static DialogueDefinition CreatePlaceholder(string id, CharacterDefinition speaker, string text) =>
        new() { Name = id, id = id, title = id, lines = [DialogueLine.Placeholder(speaker, text)] };

    /// <summary>The dialogue with only some of its lines. There is one such copy, which the next call overwrites.</summary>
    public DialogueDefinition Filtered(Func<DialogueLine, bool> keep)
    {
        var copy = filteredCopy ??= new();
        copy.Name = Name;
        copy.id = Id;
        copy.title = title;
        copy.music = music;
        copy.authored = this;
        (copy.opening, copy.openingNote) = (opening, openingNote);
        copy.lines.Clear();
        copy.authoredLineIndexes.Clear();
        foreach (var (index, line) in lines.Index().Where(entry => keep(entry.Item)))
        {
            copy.lines.Add(line);
            copy.authoredLineIndexes.Add(index);
        }
        return copy;
    }

    public int AuthoredLineIndex(int index) => index >= 0 && index < authoredLineIndexes.Count ? authoredLineIndexes[index] : index;
}
