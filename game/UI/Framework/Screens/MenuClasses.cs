using System.Reflection;
using Vantor.Environment;

namespace Vantor.UI.Framework;

/// <summary>Finds the classes of screens and areas by name, so that the routing tables depend on none of them.</summary>
public static class MenuClasses
{
    static readonly Dictionary<string, Type> byName = typeof(MenuClasses).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && (type.IsSubclassOf(typeof(ScreenController)) || type.IsSubclassOf(typeof(MenuArea))))
        .ToDictionary(type => type.Name);

    public static IEnumerable<Type> Screens =>
        byName.Values.Where(type => Exists(type) && type.IsSubclassOf(typeof(ScreenController))).OrderBy(type => type.Name);

    /// <summary>A name without a class still gives an identity of its own: it can be compared and reported, but not shown.</summary>
    public static Type Named(string name) => byName.TryGetValue(name, out Type? type) ? type : byName[name] = new Unknown(name);

    public static bool Exists(Type type) => type is not (null or Unknown);

    /// <summary>A screen as a person would name it: "Garage", "garage", "GarageScreen" or "GarageScreenView".</summary>
    public static Type? FindScreen(string name) => Screens.FirstOrDefault(screen =>
        ((string[])["", "View", "ScreenView"]).Any(ending => screen.Name.Equals(name + ending, StringComparison.OrdinalIgnoreCase)));

    sealed class Unknown(string name) : TypeDelegator(typeof(Unknown))
    {
        public override string Name => name;

        public override bool Equals(Type? other) => ReferenceEquals(this, other);

        public override int GetHashCode() => name.GetHashCode();
    }
}
