namespace Vantor.Tools;

static class Choices
{
    /// <summary>What a command goes through: the one that an option names, or else all.</summary>
    /// <param name="all">Every value there is, if none are given.</param>
    public static T[] OneOrAll<T>(this Arguments arguments, string name, params T[] all) where T : struct, Enum =>
        arguments.Has(name) ? [arguments.Get(name, default(T))] : all is [] ? Enum.GetValues<T>() : all;
}
