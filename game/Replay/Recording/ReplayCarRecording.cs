using Vantor.Vehicle;

namespace Vantor.Replay;

/// <summary>One car's share of a replay. Its poses are enough to play it; telemetry makes it look and sound exactly as it did.</summary>
public sealed class ReplayCarRecording
{
    public string Name;
    public bool IsPlayer;
    public string? CarId, DriverId;

    /// <summary>These three belong to a car from a ghost file.</summary>
    public string VisualSnapshotJson;
    public int LeaderboardRank, FinishTimeMs;

    /// <summary>The car of which the replay shows a copy.</summary>
    public CarController_V2? Source;

    public DrivetrainLayout DriveLayout;
    public float WheelRadius, RedlineRpm, IdleRpm;
    public byte GearCount;
    public int NitroStage;
    public bool HeadlightsOn = true;

    /// <summary>A share of the revs from idle to the redline; -1 for an engine without such a cam.</summary>
    public float HighCamEngage01 = -1f;

    /// <summary>Along the road. On a loop it counts on from the player's lap.</summary>
    public float StartDistance;

    /// <summary>Seconds into the replay between which the car is there: a chase's rivals come one by one, and go once they are caught.</summary>
    public float JoinsAt, LeavesAt = float.MaxValue;

    public readonly List<GhostRecordingFrame> GhostFrames = [];
    public readonly List<ReplayTelemetry> Telemetry = [];
    public float TelemetryInterval;

    public float FrameInterval { get; set; }

    public bool HasFrames => GhostFrames.Count > 1;

    public bool HasTelemetry => Telemetry.Count > 1 && TelemetryInterval > 0f;

    /// <summary>Makes the car its source, and takes over the figures of its drive.</summary>
    public void Adopt(CarController_V2 car)
    {
        (Source, DriveLayout, WheelRadius) = (car, car.DriveLayout, car.WheelRadius);
        (RedlineRpm, IdleRpm, GearCount) = (car.RedlineRpm, car.IdleRpm, byte.CreateSaturating(car.GearCount));
        NitroStage = car.NitroUpgradeStage;
        HighCamEngage01 = car.HasHighCam ? Maths.InverseLerp(IdleRpm, RedlineRpm, car.HighCamEngageRpm) : -1f;
    }
}
