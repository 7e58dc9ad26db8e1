namespace Vantor.Vehicle;

// The struts' inner state, for whoever hunts a jitter.
public sealed partial class CarController_V2
{
    internal readonly record struct StrutReading(bool Grounded, float Compression, float Limit, float Force, float FilteredBumpStop);

    internal StrutReading ReadStrut(int index)
    {
        ref Strut strut = ref struts[index];
        return new(strut.Grounded, strut.Compression, strut.CompressionLimit, strut.Force, strut.FilteredCompression);
    }

    /// <summary>The next step measures the wheels again, and starts from relaxed springs.</summary>
    internal void ForgetSuspensionMeasurement()
    {
        suspensionRestDistancesMeasured = false;
        foreach (ref Strut strut in struts.AsSpan()) strut.Compression = strut.FilteredCompression = 0f;
    }
}
