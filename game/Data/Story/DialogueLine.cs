using Vantor.Audio;

namespace Vantor.Data;

public enum DialogueSide { Auto, Left, Right }

public enum DialogueBoxFx { None, Shake }

public enum DialoguePortraitFx { None, Bump, Silhouette }

/// <summary>One box of a conversation.</summary>
public sealed class DialogueLine
{
    public const string PictureFolder = "StoryArtwork/Scenes/";

    public string localizationId;
    public CharacterDefinition speaker;    // none: the narrator
    public string text;
    public DialogueSide side;
    public bool hideName;
    public bool fullName;
    public string picture = "";    // in that folder: what the narrator tells of, or where the speaker stands
    public string mood = "";    // the speaker's, from this line on; the next line without one ends it
    public bool alone;    // the other side of the box empties
    public bool showCar = true;
    public string showIf;    // such as "event:some.id&!flag:some.flag"
    public float holdBefore;    // seconds
    public int pauseAfterChar = -1;
    public float pauseSeconds;
    public float revealSpeed = -1;    // characters a second; 0: all at once; -1: the game's speed
    public DialogueBoxFx boxFx;
    public DialoguePortraitFx portraitFx;
    public CharacterDefinition nameCard;
    public RadioSongDefinition music;
    public AudioClip sting;

    public string Text => text ?? "";
    public string ShowIf => showIf ?? "";
    public float HoldBefore => Math.Max(holdBefore, 0);
    public float PauseSeconds => Math.Max(pauseSeconds, 0);
    public bool HasPause => pauseAfterChar >= 1 && pauseSeconds > 0;

    public string LocalizationId => localizationId;
    public CharacterDefinition Speaker => speaker;
    public DialogueSide Side => side;
    public bool HideName => hideName;
    public bool FullName => fullName;
    public string? PicturePath => string.IsNullOrEmpty(picture) ? null : PictureFolder + picture;
    public string Mood => mood;
    public bool Alone => alone;
    public bool ShowCar => showCar;
    public int PauseAfterChar => pauseAfterChar;
    public float RevealSpeed => revealSpeed;
    public DialogueBoxFx BoxFx => boxFx;
    public DialoguePortraitFx PortraitFx => portraitFx;
    public CharacterDefinition NameCard => nameCard;
    public RadioSongDefinition Music => music;
    public AudioClip Sting => sting;

    public static DialogueLine Placeholder(CharacterDefinition speaker, string text) =>
        new() { speaker = speaker, text = text, showCar = false };
}
