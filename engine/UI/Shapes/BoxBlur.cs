namespace Vantor.Engine.UI;

/// <summary>The running-sum blur of which three in a row make a Gaussian, at a cost that does not depend on the radius.</summary>
public static class BoxBlur
{
    /// <summary>Blurs one row or column of <paramref name="count"/> samples; samples beyond its ends count as 0.</summary>
    public static void Line(ReadOnlySpan<float> from, Span<float> to, int count, int stride, int radius)
    {
        float weight = 1f / (2 * radius + 1), sum = 0f;
        for (int i = 0; i <= radius && i < count; i++)
            sum += from[i * stride];
        for (int i = 0; i < count; i++)
        {
            to[i * stride] = sum * weight;
            if (i + radius + 1 < count) sum += from[(i + radius + 1) * stride];
            if (i >= radius) sum -= from[(i - radius) * stride];
        }
    }
}
