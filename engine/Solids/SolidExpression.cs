using System.Globalization;

namespace Vantor.Engine;

/// <summary>Works out the arithmetic in a solid's text: + - * / %, comparisons that give 0 or 1, names, and functions in degrees.</summary>
sealed class SolidExpression(string text, Func<string, float?> lookUp)
{
    const int LongestText = 1000;

    int place;

    /// <summary>One or more values with commas between them. Throws a <see cref="FormatException"/> that says what was expected.</summary>
    public float[] Evaluate()
    {
        if (text.Length > LongestText) throw new FormatException($"a value of at most {LongestText} characters");
        float[] values = Values();
        if (Peek() != '\0') throw Expected("an operator or the end");
        return values.All(float.IsFinite) ? values : throw Expected("a finite result");
    }

    float[] Values()
    {
        List<float> values = [Comparison()];
        while (Take(',')) values.Add(Comparison());
        return [.. values];
    }

    float Comparison()
    {
        float value = Sum();
        if (Take('<')) return value < Sum() ? 1f : 0f;
        if (Take('>')) return value > Sum() ? 1f : 0f;
        return value;
    }

    float Sum()
    {
        float value = Product();
        while (Peek() is '+' or '-') value += text[place++] == '+' ? Product() : -Product();
        return value;
    }

    float Product()
    {
        float value = Term();
        while (Peek() is '*' or '/' or '%')
            value = text[place++] switch { '*' => value * Term(), '/' => value / Term(), _ => value % Term() };
        return value;
    }

    float Term()
    {
        if (Take('-')) return -Term();
        if (Take('(')) return Closing(Comparison());
        int start = place;
        while (place < text.Length && (char.IsLetterOrDigit(text[place]) || text[place] is '.' or '_')) place++;
        string word = text[start..place];
        if (float.TryParse(word, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out float number)) return number;
        if (Take('(')) return Closing(Call(word, Values()));
        return lookUp(word) ?? throw Expected(word == "" ? "a number" : $"a number or a name given by 'let' in place of '{word}'");
    }

    float Call(string function, float[] arguments) => (function, arguments) switch
    {
        ("sin", [var angle]) => MathF.Sin(angle * Maths.Deg2Rad),
        ("cos", [var angle]) => MathF.Cos(angle * Maths.Deg2Rad),
        ("tan", [var angle]) => MathF.Tan(angle * Maths.Deg2Rad),
        ("sqrt", [var value]) => MathF.Sqrt(value),
        ("abs", [var value]) => MathF.Abs(value),
        ("floor", [var value]) => MathF.Floor(value),
        ("rand", [var seed]) => Noise.Hash((int)MathF.Round(seed * 16f), 7) % 1024 / 1024f,
        ("min", _) => arguments.Min(),
        ("max", _) => arguments.Max(),
        ("lerp", [var from, var to, var share]) => Maths.LerpUnclamped(from, to, share),
        _ => throw Expected("sin, cos, tan, sqrt, abs, floor or rand of one value, lerp of three, min or max"),
    };

    float Closing(float value) => Take(')') ? value : throw Expected("')'");

    char Peek()
    {
        while (place < text.Length && text[place] == ' ') place++;
        return place < text.Length ? text[place] : '\0';
    }

    bool Take(char wanted)
    {
        if (Peek() != wanted) return false;
        place++;
        return true;
    }

    FormatException Expected(string what) => new($"{what} in '{text}'");
}
