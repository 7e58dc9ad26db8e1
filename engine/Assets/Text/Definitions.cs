using System.Text;

namespace Vantor.Engine;

/// <summary>Fills assets and records from JSON that does not lie in a file of its own.</summary>
public static class Definitions
{
    /// <summary>Sets the fields that the JSON names and leaves the rest. Faults are logged under <paramref name="source"/>.</summary>
    public static T Fill<T>(T target, string json, string source) where T : class
    {
        var binder = new DataBinder(source);
        if (JsonData.Parse(Encoding.UTF8.GetBytes(json), binder.Fault) is { } data) binder.Fill(target, data);
        return target;
    }
}
