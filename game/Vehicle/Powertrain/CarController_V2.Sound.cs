/*
 * Finds the engine's voice below the car's node and hands it the preset, the muffler, the forced
 * induction profile and the fitted build; without a voice each push does nothing.
 */
using Vantor.Audio;

namespace Vantor.Vehicle;

// What the engine's voice is told about the car and its build.
public sealed partial class CarController_V2
{
    ProceduralEngineAudio? EngineVoice => Node?.FindInChildren<ProceduralEngineAudio>();

    void PushEngineAudioPreset()
    {
        if (EngineVoice is not { } voice) return;
        voice.ApplyPreset(AppliedDefinition.engineAudio);
        voice.SetMuffler(SelectionState.GetSelectedMuffler(AppliedDefinition));
    }

    void PushForcedInductionAudioProfile() => EngineVoice?.SetForcedInductionProfile(ForcedInductionAudio);

    void PushSoundCoreBuild(IReadOnlyList<VehicleUpgradeDefinition> build)
    {
        if (AppliedDefinition == null || EngineVoice is not { } voice) return;
        CarUpgradePlan plan = CarUpgradePlan.For(AppliedDefinition);
        InductionPath path = plan.PathOf(build);
        HashSet<(UpgradeSlot, int)> fitted = [];
        foreach (VehicleUpgradeDefinition part in build ?? [])
        {
            if (part == null || !plan.TryLocate(part.Id, out UpgradeSlot slot, out int level, out InductionPath partPath)) continue;
            // Engine parts from FirstPathLevel up count only if they belong to the build's own
            // induction path; lower engine levels and other slots count regardless.
            if (slot != UpgradeSlot.Engine || level < CarUpgradePlan.FirstPathLevel || partPath == path) fitted.Add((slot, level));
        }

        // Counts levels without a gap from 1 up: with 1, 2 and 4 fitted it gives 2.
        int LevelOf(UpgradeSlot slot) =>
            Enumerable.Range(1, CarUpgradePlan.MaxStageIndex).TakeWhile(n => fitted.Contains((slot, n))).Count();
        int stage = CarPerformanceStore.CompletedStage(AppliedDefinition, build);
        voice.SetSoundCoreBuild(stage, path, LevelOf(UpgradeSlot.Engine), LevelOf(UpgradeSlot.Drivetrain));
    }
}
