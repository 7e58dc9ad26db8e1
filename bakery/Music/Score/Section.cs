using static System.MathF;

namespace Vantor.Bakery.Music;

/// <summary>Some bars over one progression, and who plays what in them.</summary>
public sealed record Section(string Name, Dictionary<string, string> Settings)
{
    public int Steps => Number("bars") * Song.Bar;

    public string this[string name] => Settings.GetValueOrDefault(name) is { } value and not "off" ? value : null;
    public int Number(string name) => int.Parse(this[name] ?? "0");
    public string[] List(string name) => this[name]?.Split('+') ?? [];

    /// <summary>A part's automation, written "from..to" or as one number.</summary>
    public Automation? AutomationOf(string name) =>
        this[name]?.Split("..") is { } ends ? new Automation(float.Parse(ends[0]), float.Parse(ends[^1])) : null;
}

/// <summary>A value that moves over a section.</summary>
public readonly record struct Automation(float From, float To)
{
    public float Straight(float done) => float.Lerp(From, To, done);
    public float ByOctaves(float done) => From * Pow(To / From, done);
}
