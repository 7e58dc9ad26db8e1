using Vantor.Rendering;

namespace Vantor.App;

/// <summary>The recipes that turn the game's authored texts into built assets.</summary>
public static class GameContent
{
    public static ContentRecipe[] Recipes =>
    [
        new NoiseTileRecipe(),
        new SolidRecipe(),
    ];
}
