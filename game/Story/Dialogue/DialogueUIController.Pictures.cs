using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.UI.Widgets;

namespace Vantor.Story.Dialogue;

// The picture of what a narrator tells of. It hides the scene and whoever stands in it.
public sealed partial class DialogueUIController
{
    const float PictureFadeSeconds = ExitSeconds, PictureGrowth = 0.05f, PictureGrowthHalfSeconds = 6f;

    [Authored] OpacityGroup pictureGroup;
    [Authored] RawImage picture;

    bool pictured;
    float pictureAge;

    // The first line's is there from the start; the others are read meanwhile.
    void UpdatePicture(DialogueLine line)
    {
        if (line.PicturePath == null) pictured = false;
        else if (transition <= 0f) ShowPicture(line, Assets.Load<Sprite>(line.PicturePath));
        else Assets.LoadAside<Sprite>(line.PicturePath, art => ShowPicture(line, art));
        if (lineIndex + 1 < dialogue.Lines.Count && dialogue.Lines[lineIndex + 1].PicturePath is { } next)
            Assets.LoadAside<Sprite>(next, static _ => { });
    }

    void ShowPicture(DialogueLine line, Sprite art)
    {
        if (line != Line || art == null) return;
        KeyArtBackdrop.Show(picture, art);
        (pictured, pictureAge) = (true, 0f);
        if (IsSceneCovered) pictureGroup.Alpha = 1f;    // the cover opens on it
        TickPicture(0f);
    }

    void TickPicture(float dt)
    {
        pictureAge += dt;
        pictureGroup.Alpha = Maths.MoveTowards(pictureGroup.Alpha, pictured ? 1f : 0f, dt / PictureFadeSeconds);
        pictureGroup.Node.Active = pictureGroup.Alpha > 0f || pictured;
        float growth = ReducedMotion ? 0f : PictureGrowth * pictureAge / (pictureAge + PictureGrowthHalfSeconds);
        picture.Node.LocalScale = new Vector3(1f + growth);
    }

    void HidePicture()
    {
        (pictured, pictureGroup.Alpha, pictureGroup.Node.Active) = (false, 0f, false);
        picture.ShowSprite(null);
    }
}
