/*
 * Turns an engine's text into typed, range-checked values that the voices read while they render.
 * The constructor files the statements by keyword, then picks values out through Number, Numbers
 * and Word, which throw a LineFault as soon as one is missing or out of range. Open does the same
 * from bytes, returns null on such a fault, and has the lazy levels worked out before it hands the
 * pack over.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Vantor.Audio.Synth;

/// <summary>One engine, read from its text. Rendering only reads it, so all its voices share it.</summary>
public sealed class EnginePack
{
    public const int Format = 3;

    public readonly int Cylinders;
    public readonly float IdleRpm, ShiftRpm, TopRpm, CycleDegrees;
    public readonly int[] FiringOrder;
    public readonly float[] Headers, Balance;       // by cylinder: metres, factor
    public readonly bool[] OnSecondBank;
    public readonly float SecondBankMetres, SecondBankGain;
    public readonly float RiseMs, DecayMs, Rasp, Breath, Variation, Lope;
    public readonly float[] Pipes;                  // metres: front pipe, first box, middle pipe, muffler, tail pipe
    public readonly float BoreMm, SilencerHz, ChestOrder, ChestDb;
    public readonly IntakeKind FactoryIntake;
    public readonly float RunnerMetres, AirboxHz, IntakeDb, PlenumMetres, CamRpm;
    public readonly float BlockHz, BlockDb, Knock, FanOrder, FanDb;
    public readonly TurboLayout TurboLayout;
    public readonly float WhistleHz, TrimDb;

    /// <summary>Its text and its levels.</summary>
    public readonly int MemoryKb;

    /// <summary>
    /// EngineVoice.Create adds 100 times this to the seed, then counts up. With seed 7 the first
    /// voice gets 7 and the second 107, well clear of small offsets such as 10 to 16 within a
    /// voice.
    /// </summary>
    internal uint VoicesMade;

    readonly Dictionary<string, Statement> lines = [];
    readonly Lazy<PackLevels> levels;

    /// <summary>The number on the line 'engine', or 0.</summary>
    public static int FormatOf(ReadOnlySpan<byte> image) =>
        int.TryParse(Regex.Match(Encoding.UTF8.GetString(image), @"^engine +(\d+)", RegexOptions.Multiline).Groups[1].Value,
            out int format) ? format : 0;

    /// <summary>Takes a tenth of a second: call it on the loader thread.</summary>
    public static EnginePack? Open(ReadOnlySpan<byte> image)
    {
        try
        {
            var pack = new EnginePack(Encoding.UTF8.GetString(image));
            // Reading the property runs the lazy calculation here, not in the first Render that
            // asks for a level.
            _ = pack.Levels;
            return pack;
        }
        catch (LineFault)
        {
            return null;
        }
    }

    /// <summary>Throws a <see cref="LineFault"/> for a damaged text. Of two lines with one key the later counts.</summary>
    public EnginePack(string text)
    {
        foreach (Statement line in Statement.Split("", text)) lines[line.Keyword] = line;

        // Both limits are Format, so any other number throws before the rest is read.
        Number("engine", 0, Format, Format);
        Cylinders = (int)Number("cylinders", 0, 1, 12);
        IdleRpm = Number("rpm", 0, 400, 2000);
        TopRpm = Number("rpm", 2, 2500, 12000);
        // Second on its line but read last, because the two values around it are its limits.
        ShiftRpm = Number("rpm", 1, IdleRpm, TopRpm);
        CycleDegrees = Number("cycle", 0, 720, 1080, 720);
        // Counts the numbers on the 'firing' line, not Cylinders. A missing or empty line gives 1,
        // so that Numbers still asks for a value and throws.
        int chambers = Math.Clamp(lines.GetValueOrDefault("firing")?.Arguments.Length ?? 0, 1, 12);
        // The text counts from 1, the arrays from 0: "1 3 4 2" becomes 0, 2, 3, 1. The upper limit
        // keeps each entry a valid index into the arrays below, which have the same length.
        FiringOrder = [.. Numbers("firing", chambers, 1, chambers).Select(n => (int)n - 1)];
        Headers = Numbers("headers", chambers, 0.05f, 2f);
        Balance = Numbers("balance", chambers, 0.3f, 2f, 1f);
        OnSecondBank = [.. Numbers("banks", chambers, 1, 2, 1).Select(n => n > 1)];
        (SecondBankMetres, SecondBankGain) = (Number("second-bank", 0, 0, 2, 0), Number("second-bank", 1, 0, 1, 1));
        (RiseMs, DecayMs) = (Number("pulse", 0, 0.03f, 1), Number("pulse", 1, 0.3f, 5));
        (Rasp, Breath) = (Number("rasp", 0, 0, 4), Number("breath", 0, 0, 4));
        (Variation, Lope) = (Number("variation", 0, 0, 3), Number("lope", 0, 0, 1, 0));
        Pipes = Numbers("pipes", 5, 0.1f, 2.5f);
        (BoreMm, SilencerHz) = (Number("bore", 0, 25, 120), Number("silencer", 0, 200, 5000));
        (ChestOrder, ChestDb) = (Number("chest", 0, 1, 6), Number("chest", 1, 0, 18));
        FactoryIntake = Word<IntakeKind>("intake");
        (RunnerMetres, AirboxHz, IntakeDb) =
            (Number("intake", 1, 0.1f, 0.8f), Number("intake", 2, 100, 1200), Number("intake", 3, -120, 6));
        PlenumMetres = Number("plenum", 0, 0, 0.6f);
        // Without the line the cam never switches: EngineVoice holds the revs to 1.1 times TopRpm,
        // at most 13200, far below 100000.
        CamRpm = Number("cam", 0, IdleRpm, 1e5f, 1e5f);
        (BlockHz, BlockDb, Knock) = (Number("block", 0, 300, 3000), Number("block", 1, -120, 6), Number("block", 2, 0, 1));
        (FanOrder, FanDb) = (Number("fan", 0, 1, 40, 9.3f), Number("fan", 1, -120, 0, -36));
        (TurboLayout, WhistleHz) = (Word<TurboLayout>("turbo"), Number("turbo", 1, 2000, 9000));
        TrimDb = Number("trim", 0, -12, 3, 0);
        levels = new(() => new PackLevels(this));
        MemoryKb = (text.Length * sizeof(char) + PackLevels.Bytes + 1023) / 1024;
    }

    public PackLevels Levels => levels.Value;
    /// <summary>
    /// Eight chambers over 720 degrees give 8 * 360 / 720 = 4.
    /// </summary>
    public float FiringsPerTurn => FiringOrder.Length * 360f / CycleDegrees;

    /// <summary>
    /// The fallback stands in only for a line that is missing altogether. A line that is there but
    /// too short, unreadable or out of range throws, even where a fallback exists.
    /// </summary>
    float Number(string key, int place, float least, float most, float? absent = null)
    {
        if (!lines.TryGetValue(key, out Statement? line)) return absent ?? throw new LineFault(1, $"the line '{key}' is missing");
        string[] values = line.Arguments;
        if (place < values.Length && float.TryParse(values[place], out float value) && value >= least && value <= most) return value;
        throw new LineFault(line.Line, $"value {place + 1} of '{key}' must lie between {least} and {most}");
    }

    float[] Numbers(string key, int count, float least, float most, float? absent = null) =>
        [.. Enumerable.Range(0, count).Select(place => Number(key, place, least, most, absent))];

    T Word<T>(string key) where T : struct, Enum
    {
        Statement? line = lines.GetValueOrDefault(key);
        // Comparing with the names refuses digits, which Enum.Parse would accept. 'Factory' is
        // refused because EngineVoice replaces it with the pack's own kind, so that must be a real
        // one.
        if (line?.Arguments is [var word, ..] && Enum.GetNames<T>().Contains(word) && word is not ("Auto" or "Factory"))
            return Enum.Parse<T>(word);
        throw new LineFault(line?.Line ?? 1, $"'{key}' must start with a kind of {typeof(T).Name}");
    }
}
