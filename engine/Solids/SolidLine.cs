namespace Vantor.Engine;

/// <summary>A statement of a solid's text with the lines that are indented below it.</summary>
sealed record SolidLine(Statement Statement, List<SolidLine> Below)
{
    /// <summary>The words after the keyword, going on through the lines below: a long list of points needs no other mark.</summary>
    public IEnumerable<string> ContinuedArguments => Statement.Arguments.Concat(Below.SelectMany(line => line.AllWords));

    IEnumerable<string> AllWords => ContinuedArguments.Prepend(Statement.Keyword);

    public static List<SolidLine> Parse(string file, string text)
    {
        string[] rows = text.Split('\n');
        List<SolidLine> top = [];
        var open = new Stack<(int Indent, List<SolidLine> Lines)>([(-1, top)]);
        foreach (Statement statement in Statement.Split(file, text))
        {
            int indent = rows[statement.Line - 1].TakeWhile(char.IsWhiteSpace).Count();
            while (open.Peek().Indent >= indent) open.Pop();
            var line = new SolidLine(statement, []);
            open.Peek().Lines.Add(line);
            open.Push((indent, line.Below));
        }
        return top;
    }
}
