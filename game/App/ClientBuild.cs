namespace Vantor.App;

/// <summary>The game's version as one number that grows with every release: 1.2.3 is 1,002,003.</summary>
public static class ClientBuild
{
    const int LargestPart = 999;

    public static int Number { get; } = Parse(Application.Version);

    public static int Parse(string version)
    {
        string[] parts = (version ?? "").Split('.');
        int number = 0;
        for (int i = 0; i < 3; i++) number = number * 1000 + (i < parts.Length ? LeadingNumber(parts[i]) : 0);
        return number;
    }

    static int LeadingNumber(string part) =>
        part.TakeWhile(char.IsAsciiDigit).Aggregate(0, (value, digit) => Math.Min(value * 10 + digit - '0', LargestPart));
}
