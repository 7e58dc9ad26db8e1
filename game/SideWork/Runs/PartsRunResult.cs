namespace Vantor.Story;

public enum PartsRunPhase
{
    Inactive, Departure, Outbound, StoreApproach, PickupCovered, ReturnReveal, ReturnDrive, GarageApproach, Complete, Aborted, Failed,
}

/// <summary>From the garage, or already loaded at the supplier: for the makers' trials, or after a lost load.</summary>
public enum PartsRunStart { FullJob, LoadedBench, PickupRetry }

/// <summary>How an attempt at a workshop run ended. It counts boxes, or the straps of a car.</summary>
public readonly record struct PartsRunResult(
    bool Delivered, WorkshopJobKind Kind, int Retained, int Total, float OutboundSeconds, float ReturnSeconds, int Impacts,
    PartsRunStart Origin, bool DebugTouched, string LossReason)
{
    public const string ClockLoss = "clock";

    public bool OutOfTime => !Delivered && LossReason == ClockLoss;
    public string HeldLabel => Kind == WorkshopJobKind.RoadsideRecovery ? "STRAPS INTACT" : "PARTS";
    public string Count => $"{Retained}/{Total}";

    public static string Clock(float seconds) => TimeSpan.FromSeconds(seconds).ToString(@"m\:ss\.f");
}
