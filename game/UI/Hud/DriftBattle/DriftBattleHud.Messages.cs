using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

// What comes up over the road and fades again.
public sealed partial class DriftBattleHud
{
    const float GradePop = 1.3f, GradeSettleRate = 2f, LongFade = 0.35f, ShortFade = 0.3f, QuickFade = 0.1f;

    /// <summary>
    /// On the player's own road a grade stands below the corner notes. The rival's film has none, but there a gate's word comes up lower down.
    /// </summary>
    const float GradeHeight = -570f, WatchedGradeHeight = -470f;

    static readonly (string Word, Color Colour)[] Grades =
        [("MISS", new(1f, 0.322f, 0.322f)), ("CLOSE", new(0.933f, 0.965f, 0.984f)), ("GOOD", YouColor), ("GREAT", WonColor)];

    [Authored] Text gradeText, watchLabel, flashText;
    [Authored] Node watchRoot;
    [Authored] UiRect watchPlate;
    [Authored] WallFlyouts wallFlyouts;
    [Authored] Vector2 watchPlatePadding = new(96f, 26f);
    [Authored] float gradeSeconds = 1.1f, turnCueSeconds = 1.2f, scoreCueSeconds = 4f, turnCueScale = 1.8f, flashSeconds = 1.6f;

    BattleFeed feed;
    float gradeLeft, turnCueLeft, turnCueFade, flashLeft, plainWatchSize;

    /// <summary>Shows what happens in a run from now on.</summary>
    public void Follow(DriftBattleRun run, CarController_V2? car, bool isPlayers)
    {
        feed ??= new BattleFeed(this);
        feed.Follow(run, car, isPlayers);
    }

    public void ShowZoneGrade(int grade)
    {
        grade = Math.Clamp(grade, 0, Grades.Length - 1);
        ZoneGraded.Raise(grade);
        (gradeText.Value, gradeText.Tint) = Grades[grade];
        (gradeText.Node.Active, gradeText.Node.LocalScale, gradeLeft) = (true, new Vector3(GradePop), gradeSeconds);
        gradeText.Rect.Position = gradeText.Rect.Position.WithY(watching ? WatchedGradeHeight : GradeHeight);
        tugBar.MarkLayoutDirty();
    }

    public void Flash(string text)
    {
        flashText.Value = text;
        flashText.Tint = PenaltyColor;
        flashText.Node.Active = true;
        flashLeft = flashSeconds;
    }

    /// <summary>Calls the player to the wheel, in place of the line that names the rival.</summary>
    public void CueTurn(string text) => Cue(text, turnCueSeconds);

    /// <summary>What the player has earned stays in sight until the verdict, while the car rolls out.</summary>
    public void CueScore(int points) => Cue($"{points:N0} POINTS", scoreCueSeconds);

    void Cue(string text, float seconds)
    {
        (turnCueLeft, turnCueFade, watchRoot.Active) = (seconds, LongFade, true);
        SetWatchLabel(text, turnCueScale, YouColor);
    }

    /// <summary>Soon enough for a verdict's title, which comes up in its place.</summary>
    void EndCue() => (turnCueLeft, turnCueFade) = (MathF.Min(turnCueLeft, QuickFade), QuickFade);

    public void ShowWallPenalty(int points, Vector3 worldPoint, bool yours)
    {
        WallPenaltyShown.Raise(yours);
        if (!PanelShown) wallFlyouts.Spawn(points < 1 ? "WALL" : $"WALL -{points}", worldPoint);
    }

    void FadeMessages(float dt)
    {
        wallFlyouts.Tick(dt);
        if (turnCueLeft > 0f)
        {
            turnCueLeft -= dt;
            FadeWatch(turnCueLeft / turnCueFade);
            if (turnCueLeft <= 0f)
            {
                watchRoot.Active = watching;
                LabelWatch();
            }
        }

        float shrunk = Maths.MoveTowards(gradeText.Node.LocalScale.X, 1f, GradeSettleRate * dt);
        gradeText.Node.LocalScale = new Vector3(shrunk);
        Fade(gradeText, ref gradeLeft, ShortFade, dt);
        Fade(flashText, ref flashLeft, LongFade, dt);
    }

    void HideMessages()
    {
        gradeLeft = flashLeft = 0f;
        gradeText.Node.Active = flashText.Node.Active = false;
        wallFlyouts.Clear();
    }

    /// <summary>Names the rival by the first word of his name, if he has one.</summary>
    void LabelWatch()
    {
        turnCueLeft = 0f;
        int space = RivalName == RaceConfigFactory.LocalRivalName ? 0 : RivalName.IndexOf(' ');
        SetWatchLabel("WATCH " + (space > 0 ? RivalName[..space] : RivalName).ToUpperInvariant(), 1f, Color.White);
    }

    void SetWatchLabel(string text, float scale, Color colour)
    {
        (watchLabel.Value, watchLabel.FontSize, watchLabel.Tint) = (text, plainWatchSize * scale, colour);
        watchPlate.Size = new Vector2(watchLabel.PreferredWidth, watchLabel.PreferredHeight) + watchPlatePadding;
        FadeWatch(1f);
    }

    void FadeWatch(float alpha) => watchRoot.Get<OpacityGroup>()!.Alpha = Maths.Clamp01(alpha);

    static void Fade(Text text, ref float left, float fadeSeconds, float dt)
    {
        if (left <= 0f) return;
        left -= dt;
        text.Alpha = Maths.Clamp01(left / fadeSeconds);
        text.Node.Active = left > 0f;
    }
}
