/*
 * Each public method puts on one of the card's faces: the next race of a mode, the progress
 * through a stage, the coming race itself, or that race with the progress. All go through ShowFace
 * first, which hides the next plate and the progress plate and sets badge and glow, and only then
 * switch on what they need; the reverse order would hide it again.
 */
using Vantor.Car.Preview;

namespace Vantor.UI.Widgets;

/// <summary>
/// Dresses a selection card as the entry of a career mode: what is next, how far the player is, or the coming race itself.
/// </summary>
public sealed class CareerModeCard : CareerCard
{
    [Authored] Node nextPlate, level, backdrop, pack, completedStamp, starGate, suggestedBadge;
    [Authored] Node progressPlate, countRow, progressBar, overtimeLabel;
    [Authored(Optional = true)] Node[] ownVisuals = [];
    [Authored] Text nextModeText, nextRaceText, starGateCountText, stageText, countText, upNextText;
    [Authored] Graphic keyArt, progressFill;
    [Authored] Image route, driver, car;

    public void ShowNext(string modeName, string raceLine)
    {
        ShowFace(levelShown: false, suggested: false, nextGlow: true);
        nextPlate.Active = true;
        nextModeText.Value = modeName;
        nextRaceText.Value = raceLine;
    }

    public void ShowProgress(int stage, int cleared, int total, string upNextLine, bool suggested)
    {
        ShowFace(levelShown: false, suggested, nextGlow: false);
        SetProgress(stage, cleared, total, upNextLine);
    }

    /// <summary>False, with nothing changed, without a challenge or a face to show it on.</summary>
    public bool ShowNextLevel(CareerChallengeDefinition challenge, bool completed, List<CarPreviewHandle> handles, bool nextGlow)
    {
        if (level == null || challenge == null) return false;
        ShowFace(levelShown: true, suggested: false, nextGlow);

        // A completed race is not held back by stars, even if the player has too few for it.
        bool gated = !completed && LacksStars(challenge);
        // Null unless the race can be run now, so the driver and the rivals are asked for only
        // then.
        var open = completed || gated ? null : challenge;
        var art = challenge.Track?.KeyArtImage;
        keyArt.ShowSprite(art);
        keyArt.Color = gated ? SelectionCard.LockedTint : Color.White;
        backdrop.Active = art == null;
        ShowRoute(route, challenge.Track);
        route.Color = RouteTint(challenge.Mode);
        ShowDriver(driver, open);
        ShowRivals(car.Node, car, pack, open, handles);
        completedStamp.Active = completed;
        starGate.Active = gated;
        starGateCountText.Value = StarCount(challenge);
        return true;
    }

    public bool ShowLevelProgress(
        CareerChallengeDefinition challenge, bool completed, List<CarPreviewHandle> handles, int stage, int cleared, int total,
        string upNextLine, bool suggested)
    {
        if (!ShowNextLevel(challenge, completed, handles, nextGlow: suggested)) return false;
        // ShowNextLevel has just turned the badge off and hidden the progress plate, so both are
        // set after it.
        suggestedBadge.Active = suggested;
        SetProgress(stage, cleared, total, upNextLine);
        return true;
    }

    void ShowFace(bool levelShown, bool suggested, bool nextGlow)
    {
        level.Active = levelShown;
        foreach (var visual in ownVisuals)
            visual.Active = !levelShown;
        suggestedBadge.Active = suggested;
        nextPlate.Active = false;
        progressPlate.Active = false;
        ApplyGlow(nextGlow);
    }

    void SetProgress(int stage, int cleared, int total, string upNextLine)
    {
        // A stage without races counts as running: 10 of 10 shows the overtime label, but 0 of 0
        // shows the count and a bar share of 0.
        bool running = total < 1 || cleared < total;
        progressPlate.Active = true;
        overtimeLabel.Active = !running;
        foreach (var part in (Node?[])[stageText.Node, countRow, progressBar, upNextText.Node])
            part?.Active = running;
        stageText.Value = $"STAGE {Math.Max(stage, 1)}";
        countText.Value = $"{cleared}/{total}";
        upNextText.Value = upNextLine;
        // The cast keeps the fraction: 3 of 12 gives 0.25, where whole-number division would give
        // 0. A total below 1 is not divided by.
        BarFill.SetShare(progressFill, total < 1 ? 0f : cleared / (float)total, hideWhenEmpty: true);
    }
}
