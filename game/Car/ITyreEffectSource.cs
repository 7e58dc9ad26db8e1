namespace Vantor.Car;

/// <summary>What wheels, smoke, marks and tyre sound need of a car that is replayed, remote or scripted instead of driven.</summary>
public interface ITyreEffectSource
{
    float Speed { get; }
    float WheelRadius { get; }
    DrivetrainLayout DriveLayout { get; }
    bool IsScraping { get; }
    bool IsDriftBraking { get; }
    float BurnoutIntensity01 { get; }

    /// <summary>A share of full lock, negative to the left.</summary>
    float SmoothedSteer { get; }

    /// <summary>1 while the right side scrapes, -1 for the left, else 0.</summary>
    float WallContactSide { get; }

    WheelController? FrontLeftWheel { get; }
    WheelController? FrontRightWheel { get; }
    WheelController? RearLeftWheel { get; }
    WheelController? RearRightWheel { get; }

    float GetWheelLateralSlip01(WheelController? wheel);

    float GetWheelDriveSpin01(WheelController? wheel);

    /// <summary>The larger of sideways slip and wheelspin.</summary>
    float GetWheelSlip01(WheelController? wheel) => MathF.Max(GetWheelLateralSlip01(wheel), GetWheelDriveSpin01(wheel));

    /// <summary>Once for each strike, with its side (1 right, -1 left) and its severity from 0 to 1.</summary>
    event Action<float, float> WallHit;
}
