using Vantor.Vehicle;

namespace Vantor.Car;

/// <summary>What body motion, lamps, exhaust and sound need of a car, whether it is driven, replayed or only on show.</summary>
public interface IVehiclePresentationSource
{
    /// <summary>In m/s, never negative.</summary>
    float Speed { get; }
    float SpeedKmh { get; }
    float Rpm { get; }
    float IdleRpm { get; }
    float RedlineRpm { get; }

    /// <summary>How far the car is in a slide, 0 to 1.</summary>
    float DriftFactor { get; }
    float RevLimiterPulse { get; }

    /// <summary>The brake lamps' pressure, 0 to 1.</summary>
    float Brake { get; }
    int Gear { get; }

    /// <summary>Null for a car that never has any.</summary>
    NitroController? Nitro => null;
}
