/*
 * Sets the two cars' figures side by side and lights the rival's skill bar. The ShowRivalOf
 * overloads find driver, car and difficulty in a race or a mission stage, and Compare fills both
 * grids from them. ShowComparison also sizes the footer, and the picture and portrait move with
 * it. ShowObjective calls it too, since the text and the figures share one place.
 */
using Vantor.AI;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

// The rival's car beside the player's, and how well the rival drives.
public sealed partial class MapEventCard
{
    const int SkillSegments = 6;

    /// <summary>
    /// Each colour serves two neighbouring segments, so three cover all six.
    /// </summary>
    static readonly Color[] SkillColors = [new(0.4f, 0.82f, 1f), new(1f, 0.58f, 0.18f), new(1f, 0.24f, 0.3f)];
    static readonly Color UnlitSkill = new(0.2f, 0.2f, 0.2f);

    [Authored] VersusStatGrid ownPerformance, rivalPerformance;
    [Authored] Text ownCarText, rivalCarText;
    [Authored] Graphic[] difficultySegments = [];
    [Authored] Node skill, comparison;
    [Authored] UiRect footer, subject;
    [Authored] float footerHeight = 100f, comparisonHeight = 360f;

    bool ShowRivalOf(RaceConfig config, bool withSkill)
    {
        if (config.Opponents is [var opponent, ..])
        {
            // This profile shapes the rival's build; the skill bar below uses the one from For.
            RaceDifficultyProfile racing = RaceDifficultyResolver.ForRacing(config, opponent);
            Compare(CarInventory.ActiveCarDefinition, opponent.Driver, opponent.Car, racing);
            if (withSkill) ShowSkillSegments(RaceDifficultyResolver.For(config, opponent));
            return true;
        }
        // A race without opponents may still have a drift rival, who comes in the preferred car
        // and without a difficulty.
        return Compare(CarInventory.ActiveCarDefinition, config.DriftRival, config.DriftRival?.PreferredCar, null);
    }

    bool ShowRivalOf(StoryMissionDefinition mission, MissionStage stage)
    {
        if (stage.Opponents is not [var opponent, ..]) return false;
        RaceDifficultyProfile? difficulty = RaceDifficultyResolver.ForMissionStage(mission, stage);
        // The middle tier stands in for the bar alone; Compare still gets the null. Without a
        // driver the bar stays off, as Begin left it.
        if (opponent.Driver != null) ShowSkillSegments(difficulty ?? RaceDifficultyProfile.ForTier(0.5f, RaceScriptShape.FrontRunner));
        // A car lent for the stage is compared in place of the player's own.
        return Compare(stage.LoanerCar ?? CarInventory.ActiveCarDefinition, opponent.Driver, opponent.ResolveCar(), difficulty);
    }

    bool Compare(CarDefinition? own, BotDriverDefinition? driver, CarDefinition? rival, RaceDifficultyProfile? difficulty)
    {
        // Returns before anything is shown, so the card stays as it was.
        if (rival == null) return false;
        var ownBuild = own == null ? [] : CarPerformanceStore.GetInstalled(own);
        var rivalBuild = BotCarSetup.ResolveBuild(driver, rival, difficulty);
        ShowComparison(true);
        // Bound twice with the sides swapped, so each grid holds its own car against the other.
        // Without a car of one's own the build is empty and the name blank.
        ownPerformance.Bind(own, ownBuild, rival, rivalBuild);
        rivalPerformance.Bind(rival, rivalBuild, own, ownBuild);
        (ownCarText.Value, rivalCarText.Value, rivalCarText.Color) = (own?.DisplayName ?? "", rival.DisplayName, Style.rim);
        return true;
    }

    // The portrait stands on the footer, and rises with it. Without one the shade reaches to the very bottom.
    void ShowComparison(bool shown)
    {
        (comparison.Active, footer.Height) = (shown, shown ? comparisonHeight : footerHeight);
        // The picture ends where the footer begins, or at the bottom when the footer is off. Begin
        // must therefore switch the footer before this runs.
        cardTrackRender.Rect.OffsetMin = new Vector2(0f, footer.Node.Active ? footer.Height : 0f);
        subject.Position = subject.Position.WithY(footer.Height);
    }

    void ShowSkillSegments(RaceDifficultyProfile? profile)
    {
        skill.Active = profile != null;
        // Rounded up and never below one: 0.5 lights 3 of 6, 0.55 gives 3.3 and lights 4, and 0
        // still lights 1. The upper limit also keeps i / 2 within the three colours.
        int lit = Math.Clamp(Maths.CeilToInt(SkillSegments * (profile?.Difficulty ?? 0f)), 1, SkillSegments);
        foreach (var (i, segment) in difficultySegments.Index()) segment.Color = i < lit ? SkillColors[i / 2] : UnlitSkill;
    }
}
