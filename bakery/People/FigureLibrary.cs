namespace Vantor.Bakery.People;

/// <summary>Drawings and their pieces by name. Each runs from its first line to the next one's, or to the end of its text.</summary>
sealed class FigureLibrary
{
    public readonly Dictionary<string, (FigureStatement Head, List<FigureStatement> Body)> Pieces = [];

    public void Add(string file, string text)
    {
        List<FigureStatement> body = null;
        foreach (FigureStatement statement in FigureStatement.Read(file, text))
        {
            if (statement.Verb is not ("piece" or "person" or "stranger" or "logo"))
            {
                if (body == null) throw new FigureFault(statement, "expected piece, person, stranger or logo");
                body.Add(statement);
                continue;
            }
            if (statement.Words is not [var name]) throw new FigureFault(statement, "expected one name");
            if (!Pieces.TryAdd(name, (statement, body = []))) throw new FigureFault(statement, $"the name {name} is taken");
        }
    }
}
