/*
 * Translates between statements and render state. Read picks the setting by the statement's
 * keyword and changes only that one, while Write goes the other way and leaves out what is usual.
 * Values pass through Parse, which reports text it can't read and returns a fallback instead of
 * throwing, so one bad statement does not stop the rest. ReadValue is separate: it fills a
 * property block with numbers, colours or textures.
 */
namespace Vantor.Engine;

/// <summary>The statements that shader manifests and material texts share.</summary>
internal static class StateText
{
    /// <summary>
    /// Part of the message for an unknown statement, so it has to be kept in step with the cases in
    /// Read.
    /// </summary>
    public const string Known = "one of queue, blend, cull, depthtest, depthwrite, colorwrite, coverage, offset, stencil";

    /// <summary>
    /// Short names for whole pairs of factors, found in upper or lower case.
    /// </summary>
    static readonly Dictionary<string, Blend> blends = new(StringComparer.OrdinalIgnoreCase)
    {
        ["off"] = Blend.Off, ["alpha"] = Blend.Alpha, ["premultiplied"] = Blend.Premultiplied, ["add"] = Blend.Add,
        ["addalpha"] = Blend.AddAlpha, ["multiply"] = Blend.Multiply, ["screen"] = Blend.Screen,
    };

    /// <summary>False when the statement is none of these.</summary>
    public static bool Read(Statement statement, ref RenderState state, ref int queue)
    {
        switch (statement.Keyword)
        {
            case "queue": queue = Value(statement, queue); break;
            case "blend":
                // All that follows the keyword is looked up as one name: "blend add" is in the
                // table, while two factors are not and go on to Factors.
                state.Blend = blends.TryGetValue(statement.From(1), out Blend named) ? named : Factors(statement, state.Blend);
                break;
            case "cull": state.Cull = Value(statement, state.Cull); break;
            case "depthtest": state.DepthTest = Value(statement, state.DepthTest); break;
            // Unreadable text is reported and counts as on, whatever the state was before; the
            // same goes for the next two switches.
            case "depthwrite": state.DepthWrite = Value(statement, Switch.On) == Switch.On; break;
            case "colorwrite": state.ColorWrite = Value(statement, Switch.On) == Switch.On; break;
            case "coverage": state.AlphaToCoverage = Value(statement, Switch.On) == Switch.On; break;
            case "offset": state.DepthOffset = Value(statement, state.DepthOffset); break;
            case "stencil": state.Stencil = StencilOf(statement, state.Stencil); break;
            default: return false;
        }
        return true;
    }

    /// <summary>Whatever differs from the usual state, as statements between semicolons.</summary>
    public static string Write(in RenderState state)
    {
        // The queue is no part of RenderState, so it does not appear in the text.
        var usual = new RenderState();
        List<string> statements = [];
        // Written as two factors even where a short name exists, because Factors can read any pair
        // back.
        if (state.Blend != usual.Blend) statements.Add($"blend {state.Blend.Source} {state.Blend.Destination}");
        if (state.Cull != usual.Cull) statements.Add($"cull {state.Cull}");
        if (state.DepthTest != usual.DepthTest) statements.Add($"depthtest {state.DepthTest}");
        if (!state.DepthWrite) statements.Add("depthwrite off");
        if (!state.ColorWrite) statements.Add("colorwrite off");
        if (state.AlphaToCoverage) statements.Add("coverage on");
        // The invariant culture keeps the decimal point a dot on every machine.
        if (state.DepthOffset != default) statements.Add(FormattableString.Invariant($"offset {state.DepthOffset.X} {state.DepthOffset.Y}"));
        // The ignored bits are written even when 0; StencilOf accepts them as its optional last
        // word.
        if (state.Stencil is var stencil && stencil != default)
            statements.Add($"stencil {stencil.Test} {stencil.Reference} {stencil.Pass} {stencil.IgnoredBits}");
        return string.Join("; ", statements);
    }

    /// <summary>One to four numbers, a colour, or a texture; more numbers are an array of vectors.</summary>
    public static void ReadValue(Statement statement, int firstWord, ShaderId id, PropertyBlock into)
    {
        // The order of the attempts matters: numbers first, then "#" colours, then the names of
        // textures, and only then a path to load.
        string text = statement.From(firstWord);
        if (ValueText.Numbers(text) is { Length: > 0 } numbers)
        {
            // The three zeros fill up a short last row, and Vector4 takes just the first four
            // values. Six numbers 1 to 6 give (1, 2, 3, 4) and (5, 6, 0, 0).
            Vector4[] vectors = [.. numbers.Chunk(4).Select(row => new Vector4([.. row, 0, 0, 0]))];
            // Three numbers are a colour, or a vector whose fourth nobody reads.
            if (numbers.Length == 3) vectors[0].W = 1;
            // From five numbers on, the id gets the first vector and then the whole array.
            into.Set(id, vectors[0]);
            if (vectors.Length > 1) into.Set(id, vectors);
        }
        else if (text.StartsWith('#') && Color.TryParse(text, out Color color)) into.Set(id, color);
        else if ((Texture.Named(text) ?? Assets.Load<Texture>(text)) is { } texture) into.Set(id, texture);
        else statement.Fault($"{id}: expected numbers, a colour or the path of a texture, not \"{text}\"");
    }

    /// <summary>
    /// An enum, so that on and off take the same way through Parse as the other values.
    /// </summary>
    enum Switch { Off, On }

    static T Value<T>(Statement statement, T fallback) => Parse(statement, statement.From(1), fallback);

    static T Parse<T>(Statement statement, string text, T fallback)
    {
        if (ValueText.TryParse(text, out T value)) return value;
        statement.Fault($"{statement.Keyword}: expected {ValueText.Describe(typeof(T))}, not \"{text}\"");
        return fallback;
    }

    static Blend Factors(Statement statement, Blend fallback)
    {
        // Each factor falls back alone: if only the second is unreadable, the first still takes
        // effect.
        if (statement.Words is [_, var source, var destination])
            return new Blend(Parse(statement, source, fallback.Source), Parse(statement, destination, fallback.Destination));
        statement.Fault($"blend: expected two factors or one of {string.Join(", ", blends.Keys)}");
        return fallback;
    }

    static Stencil StencilOf(Statement statement, Stencil fallback)
    {
        // The keyword counts as a word, so this takes four or five in all. A missing fifth means
        // that no bits are ignored. An unreadable test or action keeps its former value, while an
        // unreadable number becomes 0.
        if (statement.Words is [_, var test, var reference, var pass, .. { Length: <= 1 } ignored])
            return new Stencil(Parse(statement, test, fallback.Test), Parse(statement, reference, (byte)0),
                Parse(statement, pass, fallback.Pass), ignored is [var bits] ? Parse(statement, bits, (byte)0) : (byte)0);
        statement.Fault("stencil: expected a test, a reference value and an action");
        return fallback;
    }
}
