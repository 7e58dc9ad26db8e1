/*
 * Lists the totals that a save must have come up to after each step of the season. Playthrough
 * finds the mark by the step's name and wants exactly one, then compares it with its Reached.
 * Stars are taken as they are, so one too many fails as well, while the other figures are capped
 * at the mark: against 1870 Silver, 2000 counts as 1870 and passes, but 1500 stays 1500 and fails.
 */
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>What a new player has after each step of the <see cref="SeasonWalk"/>.</summary>
public static class SeasonPath
{
    /// <summary>The stars exactly; Silver, workshop points and level at the least.</summary>
    public readonly record struct Mark(string Step, int Stars, int Silver, int Points, int Level)
    {
        /// <summary>
        /// Stands on both sides of the failure message. Since Reached is capped, what the player
        /// has is never shown above what was wanted, save for the stars.
        /// </summary>
        public override string ToString() => $"{Step}: {Stars} stars, {Silver} Silver, {Points} points, level {Level}";

        /// <summary>Equal to the mark if the save has come up to it.</summary>
        public Mark Reached => new(Step, CareerStars.Total, Math.Min(StoryEconomy.Cash, Silver),
            Math.Min(WorkshopPoints.Balance, Points), Math.Min(StoryEconomy.Level, Level));
    }

    /// <summary>
    /// Totals, not gains, so they fall where a step spends: "stage 1" takes the points from 941 to
    /// 461. The number in a "side work to" name is read as the star total that ends the step, and
    /// has to agree with the stars beside it.
    /// </summary>
    public static readonly IReadOnlyList<Mark> Marks =
    [
        new("intro_01_first_day", 0, 1800, 0, 1),
        new("intro_02_first_run", 1, 1800, 0, 1),
        new("garage revealed", 1, 1800, 0, 1),
        new("intro_03_first_upgrade", 1, 1870, 0, 1),
        new("s1.kit.tow_job", 2, 1870, 120, 1),
        new("s1.kit.race_yourself", 3, 2590, 300, 1),
        new("redline_01_kenjis_challenge", 3, 3590, 300, 2),
        new("paint tour and name", 3, 5090, 300, 2),
        new("s1.kit.lower_turnout", 5, 6300, 641, 3),
        new("s1.kit.stage1_workshop_job", 6, 7020, 821, 3),
        new("s1.kit.derodu_drift_practice", 7, 7020, 941, 3),
        new("stage 1", 7, 7020, 461, 3),
        new("s1.kit.stage1_complete", 8, 7020, 581, 3),
        new("s1.kit.nitro_practice", 9, 7020, 701, 3),
        new("s1.story.two_invitations", 9, 7020, 701, 3),
        new("s1.cup.drift_qf", 10, 8060, 1116, 3),
        new("s1.sprint.race1", 11, 9260, 1566, 3),
        new("side work to 13", 13, 10_200, 1904, 4),
        new("s1.cup.drift_sf", 14, 11_060, 2308, 4),
        new("stage 2", 14, 10_140, 0, 4),
        new("s1.sprint.race2", 15, 10_840, 408, 4),
        new("side work to 17", 17, 11_780, 746, 4),
        new("s1.cup.drift_final", 18, 12_720, 1254, 4),
        new("s1.sprint.race3", 19, 19_030, 1813, 5),
        new("side work to 21", 21, 19_970, 2151, 5),
        new("s1.story.perfect_apex_meeting", 22, 19_970, 2601, 5),
        new("s1.rival.reina_race", 23, 21_100, 3145, 5),
        new("s1.rival.ren_battle", 24, 23_570, 3801, 6),
        new("side work to 25", 25, 24_040, 3970, 6),
        new("stage 3", 25, 24_040, 370, 6),
        new("s1.story.shun_final_battle", 26, 25_380, 982, 6),
        new("s1.final.goro_battle", 27, 27_610, 1668, 7),
        new("s1.final.kaito_battle", 28, 29_720, 2344, 7),
    ];
}
