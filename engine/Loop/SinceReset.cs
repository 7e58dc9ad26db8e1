namespace Vantor.Engine;

/// <summary>What a static class remembers of the running game. <see cref="GameLoop.Reset"/> puts a new one in its place.</summary>
public static class SinceReset<T> where T : class, new()
{
    static T? state;

    static SinceReset() => GameLoop.Resetting += static () => state = null;

    public static T State => state ??= new T();
}
