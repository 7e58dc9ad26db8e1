/*
 * Lays out the season as an ordered list of named steps, each wrapping a call to SeasonPlayer or
 * Shopper. Building the list plays nothing: PreparedSaves runs the steps in turn and stops after
 * the one whose Save is the name it wants. Order is essential, because a step throws if the
 * earlier ones have not opened its mission or event.
 */
using static Vantor.Story.SeasonPlayer;

namespace Vantor.Story;

/// <summary>The shortest way through the first season: every event won at the first try, and only what the story asks for bought.</summary>
public static class SeasonWalk
{
    /// <param name="Save">The prepared save that stands at the end of this step, if any.</param>
    public sealed record Step(string Name, Action Play, string? Save = null);

    /// <summary>
    /// No step carries the Late name, so that save plays the list to its end.
    /// </summary>
    public static List<Step> Steps(string starterCarId = "Citizen") =>
    [
        Mission(PrologueProgress.FirstDayMissionId, starterCarId),
        Mission(PrologueProgress.FirstRunMissionId),
        new("garage revealed", SeeGarage),
        Mission(PrologueProgress.FirstUpgradeMissionId),
        Event(MapCareerEvents.CollectId),
        Event(MapCareerEvents.RaceYourselfId),
        Mission(PrologueProgress.VurovMissionId),
        new("paint tour and name", FinishOpening, PreparedSaves.PrologueDone),

        Event(MapCareerEvents.LowerTurnoutId),
        Event(MapCareerEvents.PartsRunId),
        Event(MapCareerEvents.DriftPracticeId),
        Build(1),
        Event(MapCareerEvents.Stage1CompleteId),
        Event(MapCareerEvents.NitroPracticeId),
        Event(SideWork.TwoInvitationsId),

        Event("s1.cup.drift_qf"),
        Event("s1.sprint.race1"),
        SideStars(13),
        Event("s1.cup.drift_sf"),
        Build(2) with { Save = PreparedSaves.Mid },
        Event("s1.sprint.race2"),
        SideStars(17),
        Event("s1.cup.drift_final"),
        Event("s1.sprint.race3"),
        SideStars(21),
        Event("s1.story.perfect_apex_meeting"),
        Event("s1.rival.reina_race"),
        Event("s1.rival.ren_battle"),
        SideStars(25),
        Build(3),
        Event("s1.story.shun_final_battle"),
        Event("s1.final.goro_battle"),
        Event("s1.final.kaito_battle"),
    ];

    static Step Mission(string id, string? starterCarId = null) => new(id, () => PlayMission(id, starterCarId));

    static Step Event(string id) => new(id, () => WinEvent(id));

    /// <summary>
    /// Earns nothing beforehand, so the steps before it must leave enough to pay for the parts.
    /// </summary>
    static Step Build(int stage) => new($"stage {stage}", () => Shopper.BuildStage(stage));

    /// <summary>
    /// The total is for the whole career, not for this step: with 11 stars, SideStars(13) needs two
    /// more. It also ends once side wins stop giving stars.
    /// </summary>
    static Step SideStars(int total) => new($"side work to {total}", () =>
    {
        while (StarGates.SideWinGivesStar && CareerStars.Total < total) WinSideWork();
    });
}
