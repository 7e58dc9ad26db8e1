/*
 * Collects broken rules as text while checks run; an empty list means the tree is valid.
 */
namespace Vantor.Save;

/// <summary>The first few rules that a save tree breaks.</summary>
public sealed class SaveValidationResult
{
    const int MaximumErrors = 16;

    readonly List<string> errors = [];

    public IReadOnlyList<string> Errors => errors;
    public bool IsValid => errors.Count == 0;
    public string Summary => IsValid ? "ok" : string.Join("; ", errors);

    public void Add(string error)
    {
        // Errors past the sixteenth are dropped, so the count is a floor and not a total; IsValid
        // is unaffected.
        if (errors.Count < MaximumErrors) errors.Add(error);
    }

    internal void AddForEach<T>(List<T> rows, Predicate<T> isBroken, string error)
    {
        foreach (var row in rows)
        {
            if (isBroken(row)) Add(error);
        }
    }
}
