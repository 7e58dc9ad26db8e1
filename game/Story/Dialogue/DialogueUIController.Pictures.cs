using Vantor.Rendering;

namespace Vantor.Story.Dialogue;

// What a narrator tells of hides the scene and whoever stands in it. A speaker's picture is the place where all stand from then on.
public sealed partial class DialogueUIController
{
    const float LongestPictureWait = 0.3f;
    const int LinesReadAhead = 2;    // a quick reader has passed one before its pictures are there

    [Authored] OpacityGroup pictureGroup, backdropGroup;
    [Authored] RawImage picture, backdrop;

    PictureLayer told, place;
    float pictureWait;

    /// <summary>Other threads read the pictures that a line brings, and the frames before the one that shows them hand them over.</summary>
    internal static void ReadAhead(DialogueLine line)
    {
        PictureUploads.Prepare(line.PicturePath);
        PictureUploads.Prepare(line.Speaker?.FigurePath(line.Mood));
        PictureUploads.Prepare(line.Speaker?.Team?.logo);
    }

    void ReadOn()
    {
        for (int i = lineIndex + 1; i <= lineIndex + LinesReadAhead && i < dialogue.Lines.Count; i++) ReadAhead(dialogue.Lines[i]);
    }

    // The first line's is there from the start, so the box waits for it. The others are read meanwhile.
    void UpdatePicture(DialogueLine line)
    {
        pictureWait = 0f;
        if (lineIndex == 0) place.Leave();
        if (line.Speaker != null || line.PicturePath == null) told.Leave();
        if (line.PicturePath != null)
        {
            if (IsSceneCovered) ShowPicture(line, Assets.Load<Sprite>(line.PicturePath));
            else
            {
                if (transition <= 0f) pictureWait = LongestPictureWait;
                Assets.LoadAside<Sprite>(line.PicturePath, art => ShowPicture(line, art));
            }
        }
    }

    bool AwaitsPicture(float dt)
    {
        if (phase != Phase.FadingIn || pictureWait <= 0f) return false;
        pictureWait -= dt;
        if (pictureWait <= 0f) ShowPicture(Line!, Assets.Load<Sprite>(Line!.PicturePath));
        return pictureWait > 0f;
    }

    // A place that was read too late for its own line still holds for the next ones.
    void ShowPicture(DialogueLine line, Sprite? art)
    {
        if (line == Line) pictureWait = 0f;
        bool isPlace = line.Speaker != null;
        if (art == null || !IsPlaying || !(isPlace ? dialogue.Lines.Take(lineIndex + 1).Contains(line) : line == Line)) return;
        (isPlace ? place : told).Show(art, line.Side, atOnce: IsSceneCovered || (isPlace && (transition <= 0f || told.IsShown)));
        if (!IsSceneCovered || phase != Phase.FadingIn) return;
        // The cover opens on the picture, and on the box that closes it below.
        transition = 1f;
        ApplyTransition();
    }
}
