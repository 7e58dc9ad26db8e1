/*
 * Keeps the names a drawing defines and works out the formulas in its options. Find looks here
 * first and then outwards through the enclosing scopes, so an inner name hides an outer one.
 * Number reads a formula by descent: Sum calls Product, Product calls Atom, and Atom calls Sum
 * again for brackets, all moving the one position "at" along the text.
 */
using System.Globalization;

namespace Vantor.Bakery.People;

/// <summary>Named numbers and colours. A piece sees its own, then those of whoever used it.</summary>
sealed class FigureScope(FigureScope outer)
{
    /// <summary>
    /// Values are a Paint or a boxed float. A number boxed as another type, such as int, would not
    /// be found by Atom.
    /// </summary>
    public readonly Dictionary<string, object> Names = [];

    public object Find(string name) => Names.TryGetValue(name, out object value) ? value : outer?.Find(name);

    public Paint Paint(string word) =>
        word[0] == '#' ? People.Paint.Of(word) : Find(word) as Paint ?? throw new FormatException($"no colour \"{word}\"");

    /// <summary>
    /// Colours are tried first; whatever is not one must read as a formula.
    /// </summary>
    public object Value(string word) => word[0] == '#' || Find(word) is Paint ? Paint(word) : Number(word);

    public float[] Numbers(string text) => [.. text.Split(',').Select(Number)];

    /// <summary>Numbers and names joined by + - * / and brackets, without blanks.</summary>
    public float Number(string text)
    {
        int at = 0;
        float result = Sum();
        // Text left over is an error: in "2)" the sum ends after the 2, with the bracket unread.
        return at == text.Length ? result : throw new FormatException($"cannot read \"{text}\"");

        bool Take(char sign)
        {
            if (at >= text.Length || text[at] != sign) return false;
            at++;
            return true;
        }

        float Sum()
        {
            float value = Product();
            while (true)
            {
                // Adding up as it goes groups from the left: 10-4-3 gives 3, not 9.
                if (Take('+')) value += Product();
                else if (Take('-')) value -= Product();
                else return value;
            }
        }

        float Product()
        {
            float value = Atom();
            while (true)
            {
                // Also from the left, so 8/4*2 is 4. These are floats: dividing by zero throws
                // nothing.
                if (Take('*')) value *= Atom();
                else if (Take('/')) value /= Atom();
                else return value;
            }
        }

        float Atom()
        {
            // Calling Atom again allows a sign after an operator, as in 2*-3.
            if (Take('-')) return -Atom();
            if (Take('('))
            {
                float inner = Sum();
                if (!Take(')')) throw new FormatException($"a bracket is not closed in \"{text}\"");
                return inner;
            }
            int start = at;
            while (at < text.Length && (char.IsLetterOrDigit(text[at]) || text[at] == '.')) at++;
            string word = text[start..at];
            // Numbers are tried before names, with a point for decimals whatever the machine's
            // culture. A missing operand, as in "3+", leaves an empty word and normally ends in
            // the exception.
            return float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number
                : Find(word) as float? ?? throw new FormatException($"no number \"{word}\" in \"{text}\"");
        }
    }
}
