/*
 * Keeps the course of a best run as pairs of fraction and time, so that a later run can be
 * compared with it at any place. FromSamples thins a run's samples to rising fractions, Save and
 * Load carry them through a file, and TimeAtFraction reads between the points. Interpolate also
 * serves the samples of the current run. Read and Write must agree on the order and type of each
 * value.
 */
using Vantor.Online;

namespace Vantor.Race;

/// <summary>
/// How long a best run took to each share of its course. Its file, little-endian: magic, version, total time, the number of points,
/// then a fraction and a time for each.
/// </summary>
public sealed class RunTimeProfile
{
    public const int FileMagic = 0x564E5250, FileVersion = 1;

    /// <summary>
    /// Bounds what a damaged file can make Read allocate.
    /// </summary>
    const int MostPoints = 1_000_000;

    public float[] Fraction, Time;
    /// <summary>
    /// The recorder uses a loaded profile only if this equals the filed best time exactly, so it
    /// must not be rounded.
    /// </summary>
    public float TotalTime;

    /// <summary>
    /// Two points are the least that can be interpolated, and each fraction needs its time.
    /// </summary>
    public bool IsValid => Fraction is { Length: >= 2 } && Time?.Length == Fraction.Length;

    /// <summary>Null for a key that would lead out of the player's folder.</summary>
    public static string? FilePath(string trackKey) => trackKey == null || trackKey.ContainsAny('/', '\\')
        ? null
        : Path.Combine(ExplorerTestSession.LocalDirectory, $"runprofile_{trackKey}.bin");

    /// <summary>Null for a run that got nowhere.</summary>
    public static RunTimeProfile? FromSamples(IReadOnlyList<RunAnalysisSample> samples, float raceStart, float raceLength, float totalTime)
    {
        if (samples == null || raceLength <= 0f) return null;
        List<float> fractions = [], times = [];
        foreach (RunAnalysisSample sample in samples)
        {
            float fraction = Maths.Clamp01((sample.Distance - raceStart) / raceLength);
            // Keeps the first arrival at each place: of 0.20, 0.25, 0.24, 0.25 and 0.27, the third
            // and fourth are dropped. Beyond the finish all clamp to 1, so only the first of those
            // stays.
            if (fractions.Count > 0 && fraction <= fractions[^1]) continue;
            fractions.Add(fraction);
            times.Add(sample.Time);
        }
        return fractions.Count < 2 ? null : new RunTimeProfile { Fraction = [.. fractions], Time = [.. times], TotalTime = totalTime };
    }

    public static RunTimeProfile? Load(string trackKey)
    {
        if (FilePath(trackKey) is not { } path || !File.Exists(path)) return null;
        try
        {
            using var reader = new BinaryReader(new MemoryStream(SafeFile.Read(path)));
            return Read(reader);
        }
        catch (Exception exception) when (exception is InvalidDataException || OnlineFiles.IsFileError(exception))
        {
            Log.Warning($"[RunTimeProfile] Load failed: {exception.Message}");
            return null;
        }
    }

    /// <summary>
    /// An invalid profile gives 0, so callers check HasBestProfile first.
    /// </summary>
    public float TimeAtFraction(float fraction) =>
        IsValid ? Interpolate(Fraction.Length, i => Fraction[i], i => Time[i], Maths.Clamp01(fraction), leastGap: 1e-6f) : 0f;

    public void Save(string trackKey)
    {
        if (IsValid) OnlineFiles.Try(() => Write(FilePath(trackKey)), error => Log.Warning($"[RunTimeProfile] Save failed: {error}"));
    }

    /// <summary>The time at a place, between the two of some rising places that lie round it.</summary>
    internal static float Interpolate(int count, Func<int, float> placeAt, Func<int, float> timeAt, float place, float leastGap)
    {
        if (count == 0) return 0f;
        (int low, int high) = (0, count - 1);
        // Places outside the range take the time of the nearer end and are not extrapolated.
        if (place <= placeAt(low)) return timeAt(low);
        if (place >= placeAt(high)) return timeAt(high);
        // From here on, low lies at or before the place and high beyond it, until they are
        // neighbours.
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            (low, high) = placeAt(middle) <= place ? (middle, high) : (low, middle);
        }
        // Two places almost on top of each other would make the division below unstable.
        if (placeAt(high) - placeAt(low) <= leastGap) return timeAt(low);
        // Halfway between 0.2 at 10 s and 0.4 at 14 s gives 12 s.
        return Maths.Remap(place, placeAt(low), placeAt(high), timeAt(low), timeAt(high));
    }

    static RunTimeProfile? Read(BinaryReader reader)
    {
        if (reader.ReadInt32() != FileMagic || reader.ReadInt32() != FileVersion) return null;
        (float total, int count) = (ReadNumber(reader), reader.ReadInt32());
        // The count is checked before the arrays are made, since it comes straight from the file.
        if (count is < 2 or > MostPoints) return null;
        var profile = new RunTimeProfile { Fraction = new float[count], Time = new float[count], TotalTime = total };
        for (int i = 0; i < count; i++) (profile.Fraction[i], profile.Time[i]) = (ReadNumber(reader), ReadNumber(reader));
        return profile;
    }

    /// <summary>
    /// The range test also turns away NaN and the infinities, which would upset the comparisons in
    /// Interpolate.
    /// </summary>
    static float ReadNumber(BinaryReader reader) =>
        reader.ReadSingle() is > -1e6f and < 1e6f and var number ? number : throw new InvalidDataException("A number is out of range.");

    void Write(string? path)
    {
        // FilePath gives null for a key with a slash, and nothing may be written then.
        ArgumentException.ThrowIfNullOrEmpty(path);
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(FileMagic);
        writer.Write(FileVersion);
        writer.Write(TotalTime);
        writer.Write(Fraction.Length);
        for (int i = 0; i < Fraction.Length; i++)
        {
            writer.Write(Fraction[i]);
            writer.Write(Time[i]);
        }
        // The bytes are gathered in memory first, so the file is handed over whole.
        LateFlush.Write(path, stream.ToArray());
    }
}
