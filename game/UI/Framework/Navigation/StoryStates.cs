/*
 * Answers routing's questions about the story by asking the feature gate, the career receipts, the
 * mission flow and the cutscene and dialogue players anew at each read. It keeps no state of its
 * own, so two reads on either side of a change can differ.
 */
using Vantor.App;
using Vantor.Cutscenes;
using Vantor.Story;
using Vantor.Story.Dialogue;

namespace Vantor.UI.Framework;

/// <summary>The few things about the story's course that routing depends on.</summary>
static class StoryStates
{
    public static bool MainMenuOpen => FeatureAccess.Resolve(FeatureId.MainMenu).CanOpen;
    public static bool PrologueComplete => PrologueProgress.Complete;
    public static bool GaragePreparationRequired => EarlyCareerReceipts.GaragePreparationRequired;
    public static bool PaintTourRequired => EarlyCareerReceipts.PaintTourRequired;

    public static bool MissionActive => StoryMissionFlow.IsActive;
    public static bool AwaitsMapLaunch => StoryMissionFlow.AwaitingMapLaunch;
    public static bool AwaitsStarterCar => Awaits(MissionStageType.SelectStarterCar);

    /// <summary>
    /// True in one of these three stages; choosing the starter car is not among them and has its
    /// own property.
    /// </summary>
    public static bool AwaitsGarageWork =>
        Awaits(MissionStageType.CarCare) || Awaits(MissionStageType.InstallUpgrade) || Awaits(MissionStageType.FitRims);

    public static bool CutsceneActive => CutsceneRunner.IsActive;
    public static bool DialoguePlaying => DialoguePlayer.IsPlaying;

    public static bool Awaits(MissionStageType stage) => StoryMissionFlow.IsAwaiting(stage);
}
