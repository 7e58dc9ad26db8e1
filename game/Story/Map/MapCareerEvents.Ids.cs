/*
 * Holds the ids and asset paths that the career code compares against or loads by, so each is
 * spelled in one place. They must match the event definitions, stages and assets they name.
 */
namespace Vantor.Story;

// The events, stages and assets that the career's rules know by name.
public static partial class MapCareerEvents
{
    /// <summary>
    /// Attempt records are saved under the event's id, so changing one cuts existing saves off from
    /// their tally.
    /// </summary>
    public const string DeliveryId = "s1.kit.delivery";
    public const string FirstRunId = "s1.kit.first_run";
    public const string MaintenanceId = "s1.kit.maintenance";
    public const string CollectId = "s1.kit.tow_job";
    public const string RaceYourselfId = "s1.kit.race_yourself";
    public const string VurovId = "s1.kit.vurov";
    public const string PaintTourId = "s1.kit.paint_tour";
    /// <summary>
    /// Launching this event starts the chase below instead, and the start of that chase completes
    /// it.
    /// </summary>
    public const string LowerTurnoutId = "s1.kit.lower_turnout";
    public const string TurnoutChaseId = "s1.kit.turnout_chase";
    public const string PartsRunId = "s1.kit.stage1_workshop_job";
    public const string DriftPracticeId = "s1.kit.derodu_drift_practice";
    public const string Stage1CompleteId = "s1.kit.stage1_complete";
    public const string NitroPracticeId = "s1.kit.nitro_practice";

    /// <summary>
    /// ChaseRoutes also looks this track up to tell whether it can build its list yet.
    /// </summary>
    public const string VuzezadId = "Vuzezad";
    public const string LessonStageId = "vuzezad-s3";
    public const string ChaseStageId = "vuzezad-s1";
    public const string ChaseFinishStageId = "vuzezad-s2";
    public const int ChaseStartControlPoint = 38;

    /// <summary>
    /// Used when the drift practice lists no section of its own. Unlike a pin's section names, it
    /// already includes the folder.
    /// </summary>
    public const string DriftLessonSection = "DriftBattle/AkebiDeroduLesson";
    public const string TurnoutCutscenePath = "Cutscenes/LowerTurnout";
    public const string CareerCutscenePath = "Cutscenes/Career/";
    public const string VisitSuffix = ".visit";

    /// <summary>Seconds that a launch waits for the menus to come to rest.</summary>
    public const float LaunchSettleTimeout = 10;
}
