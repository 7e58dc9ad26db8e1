namespace Vantor.Bakery.Cars;

/// <summary>A mistake in a car's text.</summary>
public sealed class CarTextException(int line, string problem) : Exception(problem)
{
    public int Line => line;
}
