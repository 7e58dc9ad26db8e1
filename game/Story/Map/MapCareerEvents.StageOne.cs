using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Rewards;

namespace Vantor.Story;

// The first stage of parts, which the story asks for and partly gives away.
public static partial class MapCareerEvents
{
    static readonly UpgradeSlot[] Slots = Enum.GetValues<UpgradeSlot>();
    static readonly SaveMemo<int> activeCarSlots = new(() => CarInventory.AskActiveCar(CountFittedSlots));

    public static bool StageOneBuilt => activeCarSlots.Value == Slots.Length;

    public static int StageOneSlotsInstalled(CarDefinition? car) =>
        car == CarInventory.ActiveCarDefinition ? activeCarSlots.Value : CountFittedSlots(car);

    /// <summary>Fits up to so many of the missing parts for nothing, and says how many they were.</summary>
    public static int GrantStageOneParts(CarDefinition? car, int count)
    {
        if (car == null) return 0;
        var (plan, path) = (CarUpgradePlan.For(car), CarPerformanceStore.GetPath(car));
        var missing = Slots.Where(slot => CarPerformanceStore.SlotLevel(car, slot) < 1);
        var parts = missing.Select(slot => plan.Part(slot, 1, path)).Where(part => part != null).Take(count).ToList();
        foreach (var part in parts) CarPerformanceStore.Purchase(car, part!.Id);
        return parts.Count;
    }

    /// <summary>When the garage is left. A fifth part that is bought elsewhere must not start the lesson there; the pin does that.</summary>
    public static void StopWaitingForStageOne()
    {
        CarPerformanceStore.UpgradePurchased -= OnStageOnePartFitted;
        GameLoop.Resetting -= StopWaitingForStageOne;
    }

    public static void OpenPerformance()
    {
        GarageScreenView.PendingPerformance = true;
        MenuNavigator.Instance.OpenGarage();
    }

    static bool LaunchStageOne(MapEventDefinition pin)
    {
        StopWaitingForStageOne();
        if (!StageOneBuilt)
        {
            CarPerformanceStore.UpgradePurchased += OnStageOnePartFitted;
            GameLoop.Resetting += StopWaitingForStageOne;
            OpenPerformance();
            return true;
        }
        ResolvedScenes scenes = Resolve(pin);
        PlayEventScenes(pin, [.. scenes.Scenes, .. scenes.AfterScenes], leaveToMap: false, () =>
        {
            CompleteStandIn(pin);
            WhenSettled(() => Launch(NitroPracticeId));
        });
        return true;
    }

    static void OnStageOnePartFitted(CarDefinition car)
    {
        if (!StageOneBuilt || IsDone(Stage1CompleteId) || Find(Stage1CompleteId) is not { } pin) return;
        StopWaitingForStageOne();
        MenuNavigator.Instance.StartRoutine(LaunchAfterCelebration(pin));
    }

    // The purchase celebrates the new stage first.
    static IEnumerator LaunchAfterCelebration(MapEventDefinition pin)
    {
        do yield return null;
        while (RewardOverlays.AnyVisible);
        LaunchStageOne(pin);
    }

    static int CountFittedSlots(CarDefinition? car) => car == null ? 0 : Slots.Count(slot => CarPerformanceStore.SlotLevel(car, slot) > 0);
}
