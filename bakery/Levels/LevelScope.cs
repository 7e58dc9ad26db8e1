using System.Collections.Concurrent;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Holds what the planners know about the level being built, so that several levels can be built side by side.
/// A scope follows the work it was opened in into tasks and parallel loops; outside any scope one shared set is used.
/// </summary>
public sealed class LevelScope : IDisposable
{
    static readonly AsyncLocal<LevelScope> current = new();
    static readonly LevelScope shared = new(null);

    readonly ConcurrentDictionary<Type, object> states = new();
    readonly LevelScope outer;

    LevelScope(LevelScope outer) => this.outer = outer;

    /// <summary>Starts a level with empty planners; disposing goes back to the scope before.</summary>
    public static LevelScope Open() => current.Value = new LevelScope(current.Value);

    /// <summary>The current level's one instance of a planner's state.</summary>
    public static T State<T>() where T : class, new()
    {
        LevelScope scope = current.Value ?? shared;

        // Planners are asked millions of times a bake, nearly always by a thread that stays with one level.
        if (LastAsked<T>.Scope == scope) return LastAsked<T>.State;
        LastAsked<T>.Scope = scope;
        return LastAsked<T>.State = (T)scope.states.GetOrAdd(typeof(T), _ => new T());
    }

    public void Dispose() => current.Value = outer;

    static class LastAsked<T>
    {
        [ThreadStatic] public static LevelScope Scope;
        [ThreadStatic] public static T State;
    }
}
