namespace Vantor.Data;

/// <summary>What a car's plates say and where they sit.</summary>
public readonly record struct LicensePlateCustomization(string Text, bool HideKana, LicensePlatePose FrontPose, LicensePlatePose RearPose)
{
    public string Text { get => field ?? ""; init; } = Text is "" ? null : Text;

    public bool HasText => Text.Length > 0;
    public bool IsFactory => !HasText && !HideKana && FrontPose.IsFactory && RearPose.IsFactory;

    public LicensePlateCustomization WithText(string text) => new(text, HideKana, FrontPose, RearPose);
}

/// <summary>How far a plate was dragged and turned from where the factory put it.</summary>
public readonly record struct LicensePlatePose(Vector3 Offset, float Yaw, float Pitch)
{
    public const float MaxOffset = 4;
    public const float MaxTurn = 40;    // degrees
    public const float Precision = 0.001f;

    const float UnnoticedTurn = 0.05f;

    public Vector3 Offset { get; } = Finite(Offset) ? Offset.ClampLength(MaxOffset) : Vector3.Zero;
    public float Yaw { get; } = LimitTurn(Yaw);
    public float Pitch { get; } = LimitTurn(Pitch);

    public bool IsFactory =>
        Offset.LengthSquared() < Precision * Precision && Math.Abs(Yaw) < UnnoticedTurn && Math.Abs(Pitch) < UnnoticedTurn;

    public static bool Finite(float value) => float.IsFinite(value);

    public static bool Finite(Vector3 value) => value.IsFinite();

    /// <summary>Anything unreadable is the factory pose.</summary>
    public static LicensePlatePose Parse(string? text) =>
        StoredText.Numbers(text) is [float x, float y, float z, float yaw, float pitch] ? new(new Vector3(x, y, z), yaw, pitch) : default;

    public string Format() =>
        IsFactory ? "" : FormattableString.Invariant($"{Offset.X:0.###},{Offset.Y:0.###},{Offset.Z:0.###},{Yaw:0.#},{Pitch:0.#}");

    static float LimitTurn(float degrees) => Finite(degrees) ? Maths.ClampSigned(degrees, MaxTurn) : 0;
}

/// <summary>What may be written on a plate.</summary>
public static class LicensePlateText
{
    public const int MaxWithKana = 7;
    public const int MaxWithoutKana = 8;
    public const char PlateDot = '・';

    const char MiddleDot = '·';

    public static int MaxLength(bool hideKana) => hideKana ? MaxWithoutKana : MaxWithKana;

    public static bool Allowed(char character) =>
        char.IsAsciiLetterOrDigit(character) || character is ' ' or '!' or '+' or '-' or '.' or '/' or '?' or MiddleDot or PlateDot;

    public static char ToPlate(char character) => character == MiddleDot ? PlateDot : char.ToUpperInvariant(character);

    /// <summary>The menus' fonts have no such dot as the plates.</summary>
    public static char ToField(char character) => character == PlateDot ? MiddleDot : char.ToUpperInvariant(character);

    public static string Clean(string? text, bool hideKana) =>
        string.Concat((text ?? "").Where(Allowed).Take(MaxLength(hideKana)).Select(ToPlate)).Trim();

    /// <summary>A serial such as 12-34. Like the real office it hands out no unlucky endings and no vanity numbers.</summary>
    public static string RandomSerial(Random random)
    {
        int number;
        do number = random.Next(1000, 10000);
        while (number % 100 is 42 or 49 || number % 1111 == 0);
        return $"{number / 100:00}-{number % 100:00}";
    }
}
