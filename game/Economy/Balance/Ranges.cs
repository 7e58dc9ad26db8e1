namespace Vantor.Economy;

/// <summary>A price written as minutes of play, both ends included.</summary>
public struct MinuteBand(int min, int max)
{
    public int Min = min;
    public int Max = max;
}

/// <summary>Whole numbers, both ends included.</summary>
public struct IntRange(int min, int max)
{
    public int Min = min;
    public int Max = max;

    public readonly bool Contains(int value) => Min <= value && value <= Max;
}

/// <summary>Fractions, both ends included.</summary>
public struct FloatRange(float min, float max)
{
    public float Min = min;
    public float Max = max;

    public readonly bool Contains(float value) => Min <= value && value <= Max;
}
