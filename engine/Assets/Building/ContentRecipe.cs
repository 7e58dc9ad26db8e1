namespace Vantor.Engine;

/// <summary>Turns one kind of authored text into built assets. Several sources are built at once, on other threads.</summary>
public abstract class ContentRecipe
{
    /// <summary>The ending of the source files, such as ".solid".</summary>
    public abstract string Ending { get; }

    /// <summary>Files and folders of code, from the project's root, whose change makes this recipe's assets stale.</summary>
    public abstract string[] Code { get; }

    /// <summary>Lower stages are built first, so that a recipe can load what an earlier one made.</summary>
    public virtual int Stage => 0;

    public abstract void Build(ContentJob job);
}
